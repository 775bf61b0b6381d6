#pragma once
#include "engine/core/Event.h"
#include "engine/data/EnumNames.h"
#include "foundation/records/JSONSerializable.h"
#include "foundation/time/Timer.h"

#include <optional>

class ChallengeMode;
class ServerAreaReward;
class ServerGameUser;

enum class GameStatus { Active, Rewards, Completed, Cancelled };
ENUM_NAMES(GameStatus, Active, Rewards, Completed, Cancelled)
enum class GameType { Campaign, Duel, Coop };
ENUM_NAMES(GameType, Campaign, Duel, Coop)
enum class GameState { NA, Combat, Story };
ENUM_NAMES(GameState, NA, Combat, Story)

// A battle as the server describes it. The actions of a running battle update the record.
class ServerGame : public IJSONSerializable {
  public:
    // Which screen opens after the battle.
    enum class AfterGameActions { None, Area, Level, War };

    ServerGame() = default;
    explicit ServerGame(const engine::Json& node) { UpdateFromJSON(node); }
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
    void UpdateUsersFromJSON(const engine::Json& users);  // `users`: a list, or an object by id
    void UpdateSpentPotionsFromJSON(const engine::Json& cards);
    void UpdatePluginWavesData(const engine::Json& waves);
    void UpdateRewardFromJSON(const engine::Json& reward);

    void GoToNextTurn(int32_t turn, int32_t activeUserID);
    void End(int32_t turn);
    void SetState(GameState state);

    bool HasOption(std::string_view name) const { return Options.Has(name); }
    std::optional<std::string> GetOption(std::string_view name) const;
    void SetOption(std::string_view name, std::optional<std::string> value);  // nullopt removes the option
    bool HasTag(std::string_view tag) const { return Tags.contains(tag); }

    bool IsMyTurn() const;
    std::shared_ptr<ServerGameUser> ActiveUser() const;   // null after the battle's end
    std::shared_ptr<ServerGameUser> CurrentUser() const;  // this device's player; null if he only watches
    RecordList<ServerGameUser> Opponents() const;
    int32_t CamDirection() const;

    engine::Event<> GameUpdated{};
    engine::Event<GameState> GameStateChanged{};

    int32_t GameID = 0;
    std::string Name{};
    GameType Type = GameType::Campaign;
    std::shared_ptr<Timer> Expire{};  // null if the battle does not expire
    std::string Objective{};
    int32_t AreaID = 0;
    int32_t Turn = 0;
    GameStatus Status = GameStatus::Active;
    int32_t ActiveUserID = 0;  // user whose turn it is; -1 after the battle's end
    int32_t PlayerCount = 0;
    RecordTable<ServerGameUser> Players{};
    std::set<int32_t> SpentPotions{};  // card ids of potions that are used up in this battle
    std::shared_ptr<ServerAreaReward> Reward{};
    GameState State = GameState::NA;
    AfterGameActions AfterGameAction = AfterGameActions::None;
    engine::OrderedMap<std::string, std::string> Options{};  // options of the board
    std::set<std::string, std::less<>> Tags{};               // tags of the board
    std::shared_ptr<::ChallengeMode> ChallengeMode{};        // null without a challenge
    bool TestGame = false;
    int32_t PluginWavesCurrent = 0, PluginWavesTurnsPer = 0, PluginWavesTurnNext = 0;
    bool PluginWavesMoreNextTurn = false;

  private:
    void ReadOptions(const engine::Json& options);
    void ReadChallengeMode(std::string_view id);
};
