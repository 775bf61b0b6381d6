/*
 * Holds one battle as the server describes it and keeps it current during play. UpdateFromJSON
 * reads a whole description; GoToNextTurn, End and SetState then change single values, and
 * listeners hear of it through GameUpdated or GameStateChanged. Some of what a description leaves
 * out is kept: deadline, spent potions, challenge, tags and waves stay as they were, while the
 * options are emptied. Questions about this device's player compare the user ID from VaneNetwork
 * with the players or the active user.
 */
#include "state/battles/ServerGame.h"

#include "foundation/text/Util.h"
#include "net/session/VaneNetwork.h"
#include "state/battles/ServerGameUser.h"
#include "state/campaign/ServerAreaReward.h"
#include "state/campaign/ServerCampaign.h"
#include "state/codes/NamedValue.h"
#include "state/rules/ChallengeMode.h"
#include "state/rules/ServerRules.h"
#include "state/upward/Records.h"

#include <algorithm>

void ServerGame::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    GameID = node["ID"].Int();
    Name = node["n"].TextOr("");
    const std::string_view type = node["ty"].View();
    // The first letter decides; an empty or unknown type counts as a campaign battle.
    Type = type.starts_with('v')   ? GameType::Duel
           : type.starts_with('t') ? GameType::Coop
                                   : GameType::Campaign;
    AreaID = node["aid"].Int();
    Status = NamedValue(node["st"].View(), GameStatus::Active);
    Turn = node["t"].Int();
    ActiveUserID = node["au"].Int();
    PlayerCount = node["p"].Int();
    State = NamedValue(node["mo"].View(), GameState::Combat);
    Objective = node["ob"].TextOr("");
    if (node.Has("xp")) Expire = std::make_shared<Timer>(node["xp"].Float());
    UpdateUsersFromJSON(node["us"]);
    UpdateSpentPotionsFromJSON(node["spent"]);
    if (node.Has("chl")) ReadChallengeMode(node["chl"].View());
    TestGame = node["tg"].Int() == 1;
    ReadOptions(node["lo"]);
    if (const engine::Json waves = node["plg"]["WV"]) UpdatePluginWavesData(waves);
    // The campaign gets -1 for a battle without a deadline and 0 for one that is overdue: -12
    // seconds left become 0, so the two cannot be confused.
    if (ServerCampaign* campaign = Records::Campaign())
        campaign->UpdateCurrentGames(GameID, Expire ? std::max(Expire->Remaining(), 0.0f) : -1);
    GameUpdated.Raise();
}

void ServerGame::UpdateUsersFromJSON(const engine::Json& users) {
    engine::Guard("the participants of a battle", [&] {
        if (users.IsObject())
            for (const auto& [id, user] : users.Members())
                JSONSerializable::UpdateSingleFromJSON(Players, user);
        else
            JSONSerializable::UpdateFromJSON(Players, users);
    });
}

void ServerGame::UpdateSpentPotionsFromJSON(const engine::Json& cards) {
    if (!cards) return;
    SpentPotions.clear();
    for (const engine::Json& card : cards.Elements()) SpentPotions.insert(card.Int());
}

void ServerGame::ReadChallengeMode(std::string_view id) {
    // The old mode goes first, so an empty or unknown ID, or rules that are not there yet, leave
    // the battle without a challenge.
    ChallengeMode = nullptr;
    if (id.empty()) return;
    const ServerRules* rules = Records::Rules();
    if (const auto* mode = rules ? rules->ChallengeModes.Find(id) : nullptr)
        ChallengeMode = std::make_shared<::ChallengeMode>(**mode, false);
    else
        engine::LogWarning("The rules have no challenge mode " + std::string(id));
}

void ServerGame::ReadOptions(const engine::Json& options) {
    Options.Clear();
    for (const auto& [name, value] : options.Members())
        if (name != "tags") Options.Set(name, value.TextOr(""));
    if (!options.Has("tags")) return;
    Tags.clear();
    // Split gives views into this string, so it needs a name and must outlive the loop.
    const std::string tags = options["tags"].TextOr("");
    for (const std::string_view tag : Util::Split(tags, ',')) Tags.emplace(tag);
}

void ServerGame::UpdatePluginWavesData(const engine::Json& waves) {
    PluginWavesCurrent = waves["cwave"].Int();
    PluginWavesTurnsPer = waves["tpw"].Int();
    PluginWavesTurnNext = waves["nwt"].Int();
    PluginWavesMoreNextTurn = waves["mf"].Int() == 1;
}

void ServerGame::UpdateRewardFromJSON(const engine::Json& reward) {
    // Created once and then updated in place, so pointers to the reward stay current.
    if (!Reward) Reward = std::make_shared<ServerAreaReward>();
    Reward->UpdateFromJSON(reward);
}

// ---- the running battle ----

void ServerGame::GoToNextTurn(int32_t turn, int32_t activeUserID) {
    Turn = turn;
    ActiveUserID = activeUserID;
    GameUpdated.Raise();
}

void ServerGame::End(int32_t turn) {
    Turn = turn;
    Status = GameStatus::Completed;
    ActiveUserID = -1;
    GameUpdated.Raise();
}

void ServerGame::SetState(GameState state) {
    // Raised only on a real change, and after the new state is stored. UpdateFromJSON sets `State`
    // directly and does not raise this event.
    if (std::exchange(State, state) != state) GameStateChanged.Raise(state);
}

std::optional<std::string> ServerGame::GetOption(std::string_view name) const {
    const std::string* value = Options.Find(name);
    return value ? std::optional(*value) : std::nullopt;
}

void ServerGame::SetOption(std::string_view name, std::optional<std::string> value) {
    if (value)
        Options.Set(name, std::move(*value));
    else
        Options.Remove(name);
}

// ---- players of the battle ----

bool ServerGame::IsMyTurn() const {
    // The status counts too, since a description can name an active user together with a status
    // other than Active.
    return ActiveUserID == VaneNetwork::GetUserID() && Status == GameStatus::Active;
}

std::shared_ptr<ServerGameUser> ServerGame::ActiveUser() const { return Players.Get(ActiveUserID); }
std::shared_ptr<ServerGameUser> ServerGame::CurrentUser() const {
    return Players.Get(VaneNetwork::GetUserID());
}

RecordList<ServerGameUser> ServerGame::Opponents() const {
    RecordList<ServerGameUser> opponents;
    // Leaves out only this device's user, so partners in a Coop battle are included, and someone
    // who merely watches gets all players.
    for (const auto& [id, user] : Players)
        if (user->UserID != VaneNetwork::GetUserID()) opponents.push_back(user);
    return opponents;
}

int32_t ServerGame::CamDirection() const {
    const std::shared_ptr<ServerGameUser> player = CurrentUser();
    return player ? player->CamDirection : 1;
}
