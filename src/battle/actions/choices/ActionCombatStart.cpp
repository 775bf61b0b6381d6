/*
 * Asks the player which clan member's card shall support him, and sends the choice to the server.
 * The clan's data come with the action or are requested; ShowClanMemberList turns them into an
 * offer, and SelectCard sends the answer. If the request brings no data, the player decides
 * whether to ask again or go without. An action that already names the helper skips all this and
 * takes the card it brings.
 */
#include "battle/actions/choices/ActionCombatStart.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/scene/LevelManager.h"
#include "engine/core/Log.h"
#include "foundation/text/Util.h"
#include "net/boxes/NetBoxes.h"
#include "net/connector/VaneConnector.h"
#include "net/package/VanePackage.h"
#include "net/session/VaneNetwork.h"
#include "state/cards/ClanCard.h"

#include <algorithm>

BATTLE_ACTION("cs", ActionCombatStart);

void ActionCombatStart::DoReadJSON(const engine::Json& element) {
    _blockID = element["bid"].Int();
    // Without "ru" the id stays -1, and OnPerform asks the player.
    if (element.Has("ru")) _reinforceUserID = element["ru"].Int();
    _clanData = element["clanSupport"];
    _error = element["err"].TextOr("");
    if (element.Has("c")) _reinforceCard = std::make_shared<ServerCard>(element["c"]);
}

void ActionCombatStart::OnPerform(bool) {
    // An id of 0 also counts as an answer; the card is null if the data held no "c".
    if (_reinforceUserID >= 0) return TakeAnswer(_reinforceCard);
    if (!_error.empty()) {
        NetBoxes::Message message;
        message.Title = "Error";
        message.Text = _error;
        NetBoxes::Instance().ShowMessage(message);
    }
    // The question follows the error message without waiting for it to be closed.
    AskForCard([this] { ShowSupportSelectScreen(); });
}

// ---- choosing a clan member's card ------------------------------------------------------------------------

void ActionCombatStart::ShowSupportSelectScreen() {
    if (_clanData) return ShowClanMemberList(_clanData);
    const PackagePointer package = VanePackage::Make("play", OrderKind::Question);
    package->AddValue("a", "clanSupport");
    package->CallbackError = VanePackage::CallbackNoAction;  // AskClanAgain tells of it
    package->Over = [self = engine::Ref(*this), reply = std::weak_ptr(package)] {
        // The reply may arrive after this action is gone.
        if (!self) return;
        // The package owns this callback, so a shared pointer to itself in it would keep the
        // package alive. If the lock fails, the case is treated like a reply without clan data,
        // with an empty reason.
        const PackagePointer answered = reply.lock();
        if (const engine::Json clan = answered ? answered->ResponseJSON["clanSupport"] : engine::Json())
            self->ShowClanMemberList(clan);
        else
            self->AskWhetherToAskAgain(answered && answered->Error ? VaneConnector::Reason(*answered) : "");
    };
    VaneNetwork::Instance->SessionSend(package);
}

void ActionCombatStart::AskWhetherToAskAgain(const std::string& reason) {
    // The choice may have closed while the request was under way; then there is nothing left to
    // ask.
    if (!_choice.IsOpen()) return;
    _isShown = true;
    BattleBoxes::Instance().AskClanAgain(reason, _choice.Heard([this](bool again) {
        _isShown = false;
        // Declining counts as choosing no card, so the server still gets an answer.
        if (again)
            _choice.AskAgain();
        else
            SelectCard(nullptr);
    }));
}

void ActionCombatStart::ShowClanMemberList(const engine::Json& clanData) {
    // The mere presence of "noClan" decides, whatever its value. The list then stays empty, and
    // the message invites the player to join a clan.
    const bool inClan = !clanData.Has("noClan");
    BattleBoxes::CardPick pick{.Title = "Clan Support", .Clan = inClan};
    if (inClan) {
        pick.Offered = ReadClanCards(clanData);
        pick.Text =
            "Select a Clan Member to add their support card to your team in this battle.<line-height=80%>"
            "\n\n</line-height><b>- BATTLE</b> cards provide their effect for the full battle\n"
            "<b>- ACTIVE</b> cards can be played for an instant effect.";
        pick.NoCardsMessage = "There are no available Clan Members for support.";
    } else {
        pick.NoCardsMessage =
            "Join a Clan!\n\nBefore every fight you will be able to select a bonus effect from your fellow "
            "Clan Members.";
    }
    // The battle waits for the player, and asks again when he comes back.
    pick.FindClan = [] {
        if (LevelManager::Instance) LevelManager::Instance->LeaveGame([] {});
    };
    Offer(pick, [this](const CardPointer& card) { SelectCard(card); });
}

BattleBoxes::Cards ActionCombatStart::ReadClanCards(const engine::Json& clanData) {
    std::vector<std::shared_ptr<ClanCard>> cards;
    for (const auto& [userID, member] : clanData["m"].Members())
        engine::Guard("a clan member's support", [&, id = userID, user = member] {
            // A member's "h" is a key into the shared table "h", whose entry has the hero's name,
            // picture and support card. Members whose hero has no "cc" are left out.
            const engine::Json hero = clanData["h"][user["h"].View()];
            if (!hero.Has("cc")) return;
            const auto card = std::make_shared<ClanCard>(Util::ToInt(id), user, hero["cc"]);
            card->ClanHeroName = hero["n"].TextOr("");
            card->Image = hero["m"].TextOr("");
            cards.push_back(card);
        });
    // Sort returns a negative number if the first card goes before the second. Comparing with < 0
    // makes equal cards count as not less, as std::sort requires.
    std::sort(cards.begin(), cards.end(),
              [](const auto& a, const auto& b) { return ClanCard::Sort(*a, *b) < 0; });
    return {cards.begin(), cards.end()};
}

void ActionCombatStart::SelectCard(const CardPointer& card) {
    // A null card, or one that is not a ClanCard, gives null here and is sent as user id 0, which
    // means no helper.
    const auto clanCard = std::dynamic_pointer_cast<ClanCard>(card);
    const std::string userID = std::to_string(clanCard ? clanCard->ClanUserID : 0);
    engine::LogInfo("SELECT REINFORCE: " + userID);
    _choice.Send({{"t", "cs"}, {"blockid", std::to_string(_blockID)}, {"rUserID", userID}});
}
