// Heroes, pending rewards and the clan of the player.
#include "foundation/device/PanelDB.h"
#include "foundation/sound/SoundConfig.h"
#include "net/chat/ChatNetwork2.h"
#include "net/package/VanePackage.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerReward.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"
#include "state/clan/ServerCache.h"
#include "state/clan/ServerClan.h"
#include "state/upward/CurrencyBar.h"
#include "state/upward/Records.h"

#include <algorithm>

namespace {

constexpr float RewardInterval = 600;  // seconds between two requests for rewards

}  // namespace

RecordList<ServerHero> ServerCampaign::GetServerHeroes(const std::vector<int32_t>& heroes) const {
    RecordList<ServerHero> owned;
    // Heroes the player lacks are left out, so the result may be shorter than `heroes`; it keeps
    // the order of the ids.
    for (const int32_t id : heroes)
        if (const auto hero = Heroes.Get(id)) owned.push_back(hero);
    return owned;
}

bool ServerCampaign::HasHeroOfClass(HeroClass hero) const {
    return std::ranges::any_of(Heroes, [hero](const auto& owned) { return owned.second->Class == hero; });
}

// ---- rewards ----------------------------------------------------------------------------------------------

void ServerCampaign::ReadRewards(const engine::Json& rewards) {
    const auto read = JSONSerializable::UpdateFromJSON(Rewards, rewards);
    // Without this return, the line below would read through the end iterator of an empty list.
    if (read.empty()) return;
    // Rewards 12, 15 and 9 give 15, which `RefreshRewards` then sends as `lastID`.
    _lastRewardID = (*std::ranges::max_element(read, {}, [](const auto& reward) { return reward->ID; }))->ID;
}

void ServerCampaign::RefreshRewards() {
    // Set before the checks, so the wait starts over even if no request goes out.
    _nextRewardUpdate = RewardInterval;
    if (!VaneNetwork::Instance || !VaneNetwork::Instance->IsLoggedIn()) return;
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    package->AddValue("a", "infoRefresh");
    package->AddValue("lastID", _lastRewardID);
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage& reply) {
        // The campaign may be gone by the time the answer arrives.
        if (!self) return;
        // Taken over even when the answer brings no rewards.
        self->_lastRewardID = reply.ResponseJSON["lr"].Int();
        if (!reply.ResponseJSON.Has("rewards")) return;
        const auto read = JSONSerializable::UpdateFromJSON(self->Rewards, reply.ResponseJSON["rewards"]);
        engine::LogInfo("REFRESHED REWARDS: " + std::to_string(read.size()) + " new");
        // Lets an open screen show the new rewards at once.
        if (Records::Instance && !read.empty()) Records::Instance->OnInfoLoaded.Raise();
    };
    // The next request asks for the lost rewards again, even if a newer answer has come meanwhile.
    package->CallbackError = [self = engine::Ref(*this), last = _lastRewardID](VanePackage&) {
        // If the request went out with 20 and another answer has since raised the id to 25, it
        // falls back to 20. An id that is already lower stays.
        if (self) self->_lastRewardID = std::min(self->_lastRewardID, last);
    };
    VaneNetwork::Instance->SessionSend(package);
}

// Whatever is added here is also noted in `package` with the opposite sign: 50 gems add 50 to
// `Gold2` and -50 to `RollbackGems`. A new kind of reward needs both halves, or a refusal would
// leave the player with it. Without a package nothing is noted, so there is nothing to take back.
void ServerCampaign::AwardRewardCard(ServerCard& card, VanePackage* package) {
    const int32_t amount = card.TextNumberValue;
    card.Number = 0;  // the screen shows a reward of 0 copies as taken
    CurrencyBar& bar = CurrencyBar::Instance();
    if (card.IsRealCardType()) {
        if (card.CardID == 0) return;  // the server has yet to tell which card it is
        AddCard(card, amount);
        if (package) package->AddRollbackCard(card.CardID, -amount);
    } else if (card.MainType == CardMainType::Money && card.SubType == CardSubType::Gems) {
        // The bar and the campaign's own balance are changed separately and must get the same
        // amount.
        bar.AddCurrencies({.Gems = amount});
        Gold2 += amount;
        if (package) package->RollbackGems += -amount;
    } else if (card.MainType == CardMainType::Money && card.SubType == CardSubType::WarToken) {
        bar.AddCurrencies({.WarTokens = amount});
        GoldWar += amount;
        if (package) package->RollbackWar += -amount;
    } else if (card.MainType == CardMainType::Money && card.SubType == CardSubType::Gold) {
        SoundConfig::Play(&SoundConfig::LootCoinsSound, 0.8f);
        bar.AddCurrencies({.Gold = amount});
        Gold += amount;
        if (package) package->RollbackGold += -amount;
    }
}

// ---- clan -------------------------------------------------------------------------------------------------

static void RefreshChatChannels() {
    if (ChatNetwork2::Instance) ChatNetwork2::Instance->RequestChannelListUpdate();
}

void ServerCampaign::UpdateClan(const engine::Json& section) {
    // Profiles that name the player's clan, or list its members, are old now.
    if (section.Has("leave") || !Clan) ServerCache::ClearUser(VaneNetwork::GetUserID());
    // Has to run while `Clan` still holds the old id; below, it may be dropped or take on another
    // one.
    if (Clan) ServerCache::ClearClan(Clan->ClanID);
    if (section.Has("leave")) {
        Clan = nullptr;
        RefreshChatChannels();
    } else {
        if (!Clan) {
            Clan = std::make_shared<ServerClan>();
            // Joining a clan later calls for a new channel list; a clan that comes with the first
            // update does not.
            if (!_firstUpdate) RefreshChatChannels();
        }
        Clan->UpdateFromJSON(section);
        Clan->TellWarRanking();
        // Clears again after reading, because the id may only be known now, as with a clan just
        // joined.
        ServerCache::ClearClan(Clan->ClanID);
    }
    // Reached after leaving too, and then passes null. Listeners are told last, when `Clan` and
    // `ClanEdits` are both up to date.
    ClanEdits.Learn(Clan.get());
    ClanEdits.LearnHero(ClanHeroID);
    ClanUpdated.Raise();
}

void ServerCampaign::RefreshClan() {
    const VaneNetwork* network = VaneNetwork::Instance.Get();
    // A call during a load is dropped, not queued. `_clanIsOld` is cleared only below, so a wish
    // from `RefreshClanSoon` outlives a call that ends here.
    if (!network || network->Status() != ServerStatus::connected || _loadingClan) return;
    PanelDB::AddLine("data", "Campaign.RefreshClan");
    _loadingClan = true;
    _clanIsOld = false;
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    package->AddValue("a", "infoRefresh");
    package->AddValue("types", "clan");
    package->CallbackSuccess = package->CallbackError = [self = engine::Ref(*this)](VanePackage&) {
        if (self) self->_loadingClan = false;
    };
    VaneNetwork::Instance->SessionSend(package);
}

void ServerCampaign::ClanMembersWrote(const std::vector<int32_t>& users) {
    if (!Clan) return;
    // Counts messages, not people: the same unknown user listed twice gives 2.
    const auto strangers =
        std::ranges::count_if(users, [this](int32_t user) { return !Clan->Members.Has(user); });
    if (strangers == 0) _strangersInChat.Reset();
    // A single message from a stranger does neither: it does not reset the pause and does not load
    // the clan.
    if (strangers < 2 || !_strangersInChat.IsOver()) return;
    engine::LogInfo("CLAN: UNKNOWN CLAN MEMBER IN CHAT");
    RefreshClan();
}

void ServerCampaign::ChatChannelsUpdated(bool inOwnClanChannel, bool inAnyClanChannel) {
    const Records* hub = Records::Instance.Get();
    if (!hub || !hub->ReadyToPlay()) return;
    // With a clan, the player should be in its channel; without one, in no clan channel at all.
    // When that holds, the pause goes back to its start.
    if (Clan ? inOwnClanChannel : !inAnyClanChannel) return _otherChannels.Reset();
    // The chat may lag behind the campaign for long: each further load waits longer, until the clan changes.
    if (std::exchange(_otherChannelsOf, Clan ? Clan->ClanID : 0) != (Clan ? Clan->ClanID : 0))
        _otherChannels.Reset();
    // By now `_otherChannelsOf` holds the present clan, or 0 for none. It starts at -1, so the
    // first mismatch without a clan also counts as a change and resets the pause.
    if (!_otherChannels.IsOver()) return;
    engine::LogInfo(Clan ? "CLAN: NOT IN CHAT CHANNEL" : "CLAN: NOT IN CLAN, BUT IN CHANNEL");
    RefreshClan();
}
