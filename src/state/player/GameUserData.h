#pragma once
#include "engine/core/Component.h"
#include "engine/data/Json.h"
#include "engine/data/OrderedMap.h"
#include "state/codes/HelpTrigger.h"

#include <optional>
#include <set>
#include <string>
#include <string_view>

// What this player has seen and done, so that things are explained once. Kept on the device for each player;
// the helps also on the server, from where they follow him to another device.
class GameUserData : public engine::Component {
  public:
    static engine::Ref<GameUserData> Instance;

    bool HasSeendTutorialBefore(HelpTrigger trigger);
    void SetTutorialSeen(HelpTrigger trigger);
    bool HasSeendCardBefore(int32_t cardId, std::string_view kind);
    // Remembers that the player has seen the card; stored with the next save.
    void HasSeendCard(int32_t cardId, std::string_view kind);
    int32_t GetCounter(std::string_view name);  // -1 for a counter that was never set
    void IncreaseCounter(std::string_view name, int32_t value);
    void SetCounter(std::string_view name, int32_t value);
    int32_t LastPlayedAreaID();
    void SetLastPlayedAreaID(int32_t area);
    void Save();

    void OnCreated() override;
    void OnStarted() override;

  private:
    void Load();  // reads the player's record, before it is first used
    void LoadRemote();
    void AddSeen(const std::vector<std::string>& names);

    std::set<std::string, std::less<>> _cardsSeenPlayed{};
    std::set<HelpTrigger> _tutorialsSeen{};
    engine::OrderedMap<std::string, int32_t> _counters{};
    int32_t _lastArea = -1;
    std::optional<int32_t> _loadedUser{};
    bool _loadingRemote = false;
};
