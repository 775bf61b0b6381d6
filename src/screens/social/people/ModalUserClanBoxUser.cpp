// The profile page of a player.
#include "content/AssetBundleManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "net/messages/MessageNetwork.h"
#include "net/session/VaneNetwork.h"
#include "screens/shared/OpenBattle.h"
#include "screens/social/chat/ShownMessage.h"
#include "screens/social/people/CardStatWidget.h"
#include "screens/social/people/ModalUserClanBox.h"
#include "screens/social/people/ModalUserMessageBox.h"
#include "screens/social/war/PanelWar.h"
#include "state/campaign/OwnClan.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerClan.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"
#include "state/rules/ServerRules.h"
#include "state/war/ServerWar.h"

using Quillvane::GameManager;

namespace {

constexpr int MostStars = 5;

bool IsSelf(const ServerUser& user) { return user.UserID == VaneNetwork::GetUserID(); }

// Updates the player's own profile from the data of his clan and of the war, which are newer.
void BringUpToDate(ServerUser& self) {
    if (const ServerCampaign* campaign = GameManager::Campaign()) {
        self.ClanID = campaign->Clan ? campaign->Clan->ClanID : -1;
        self.ClanName = campaign->Clan ? campaign->Clan->Name : "";
    }
    if (const ServerWar* war = GameManager::War()) {
        self.Rank = war->Rank;
        self.Score = war->Rank > 0 ? war->Score : 0;
    }
}

void ShowPicture(const engine::Ref<engine::Image>& image, std::shared_ptr<engine::Sprite> picture) {
    image->Host().SetActive(picture != nullptr);
    image->SetSprite(std::move(picture));
}

// Updates a profile's clan from the record of the player's own clan, which learns of changes earlier.
void BringClanUpToDate(ServerUser& other) {
    const ServerClan* own = OwnClan();
    if (!own || own->Members.empty()) return;
    if (own->Members.Get(other.UserID)) {
        other.ClanID = own->ClanID;
        other.ClanName = own->Name;
    } else if (other.ClanID == own->ClanID) {
        other.ClanID = -1;
        other.ClanName.clear();
    }
}

std::string CountAt(const std::vector<int32_t>& counts, size_t place) {
    return place < counts.size() ? Util::ToGUI(counts[place]) : "0";
}

}  // namespace

void ModalUserClanBox::RefreshUser() {
    if (IsSelf(*_user))
        BringUpToDate(*_user);
    else
        BringClanUpToDate(*_user);
    const bool hasClan = _user->ClanID > 0;
    UserNameLabel->SetText(ShownName(_user->Name));
    UserNameLabel->SetDown(hasClan ? engine::TextDown::Midline : engine::TextDown::Bottom);
    UserClanLabel->Host().Parent()->SetActive(hasClan);
    UserClanLabel->SetText(ShownName(_user->ClanName));
    ShowPicture(UserPortraitImage,
                _user->Portrait.empty() ? nullptr : AssetBundleManager::GetPortraitHero(_user->Portrait));
    ShowPicture(UserDefenseLevelImage,
                _user->DefenseLevelImage.empty()
                    ? nullptr
                    : AssetBundleManager::GetImage("CardLevelImages/" + _user->DefenseLevelImage));
    UserRankLabel->SetText(_user->Rank < 1 ? "" : "#" + Util::ToGUI(_user->Rank));
    UserWarScoreLabel->SetText(
        _user->Score < 1 ? "" : "<sprite name=\"war\" color=#FFD636FF>" + Util::ToGUI(_user->Score));
    UserStoryCompletion->SetText(std::to_string(_user->StatCompletion) + "%");
    UserStoryChallenges->SetText(Util::ToGUI(_user->StatChallenges));
    RefreshCardStats();
    RefreshContact();
    const ServerRules* rules = GameManager::Rules();
    ButtonRaidTest->SetActive(rules && rules->War_AllowTestRaid && GameManager::Campaign()->RaidAllowed() &&
                              IsSelf(*_user));
    UserContentClanApplicant->SetActive(false);
    UserContentClanMember->SetActive(false);
    const std::string subject = OfferManagement();
    UserClanSubtitle->SetText(subject);
    UserContentClanApplicant->Parent()->SetActive(!subject.empty());
}

void ModalUserClanBox::RefreshCardStats() {
    if (_cardStatWidgets.empty())
        for (int stars = 1; stars <= MostStars; ++stars) {
            engine::Object& row = engine::Copy(CardStatTemplate->Host(), PanelUserCardStats.Get());
            row.MoveToFirst();
            _cardStatWidgets.emplace_back(*row.Get<CardStatWidget>());
            _cardStatWidgets.back()->Init(stars);
        }
    for (size_t i = 0; i < _cardStatWidgets.size(); ++i) {
        _cardStatWidgets[i]->LabelLeft->SetText(CountAt(_user->StatCardCount, i));
        _cardStatWidgets[i]->LabelRight->SetText(CountAt(_user->StatGearCount, i));
    }
}

void ModalUserClanBox::RefreshContact() {
    const MessageNetwork* messages = MessageNetwork::Instance.Get();
    const bool isIgnored = messages && messages->IsIgnoring(_user->UserID);
    ButtonMessage->SetInteractable(!IsSelf(*_user) && !isIgnored);
    ButtonIgnore->SetInteractable(!IsSelf(*_user));
    ImageIgnoreCheckmark->SetActive(isIgnored);
}

void ModalUserClanBox::ClickUserMessage() { ModalUserMessageBox::Instance->ShowPrepareMessageToUser(_user); }

void ModalUserClanBox::ClickUserIgnore() {
    MessageNetwork::Instance->ToggleIgnoreUser(_user->UserID, [self = engine::Ref(*this)] {
        if (self && self->_user) self->RefreshContact();
    });
    RefreshUser();
}

void ModalUserClanBox::ClickUserClan() {
    if (_user->ClanID < 1) return;
    const auto clan = std::make_shared<ServerClan>();
    clan->ClanID = _user->ClanID;
    clan->Name = _user->ClanName;
    ShowClan(clan);
}

void ModalUserClanBox::ClickTestRaid() {
    if (GameManager::Campaign()->CurrentGameWarID() > 0)
        return MessageBox::Instance->Show("Test Raid",
                                          "You already have an active Raid game.\nYou must finish that game "
                                          "before you can start a Test Raid.",
                                          true);
    if (OpenBattle::StopsRaid()) return;
    Hide();
    PanelWar::Instance->SelectDeckForTest(_user->UserID);
}
