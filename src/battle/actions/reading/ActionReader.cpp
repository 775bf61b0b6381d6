#include "battle/actions/reading/ActionReader.h"

#include "battle/actions/reading/ActionTable.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

BATTLE_ACTION("x", ClientAction);

namespace {

enum class Becomes { One, OneEach, CardChanges };

struct CommonKey {
    std::string_view Code{};
    Becomes What = Becomes::One;
};

// Post-actions play in this order, whatever the order of the keys in the text.
constexpr std::array KeysInOrder{
    CommonKey{"fmv", Becomes::OneEach},
    CommonKey{"tcs"},
    CommonKey{"dmg"},
    CommonKey{"ccs", Becomes::CardChanges},
    CommonKey{"ucc"},
    CommonKey{"scp"},
    CommonKey{"exc"},
    CommonKey{"iac"},
    CommonKey{"ce"},
    CommonKey{"cm"},
    CommonKey{"ex"},
    CommonKey{"ugs"},
    CommonKey{"WV"},
    CommonKey{"hsm"},
    CommonKey{"os"},
    CommonKey{"tlk", Becomes::OneEach},
    CommonKey{"ds", Becomes::OneEach},
    CommonKey{"ams"},
};
constexpr std::array<std::string_view, 7> CardChanges{"dc", "ddc", "dhc", "dxc", "nc", "ncd", "rc"};

constexpr float LongestSeconds = 600;

void Queue(ClientAction& action, std::string_view code, const engine::Json& value,
           const engine::Json& element) {
    const auto* create = ActionTable::FindPostAction(code);
    if (!create) return engine::LogWarning(fmt::format("UNKNOWN POST-ACTION {}", code));
    engine::Guard("a post-action's data", [&] { (*create)(action, value, element); });
}

void QueueCardChange(ClientAction& action, const engine::Json& change) {
    const std::string_view code = change["t"].View();
    if (std::find(CardChanges.begin(), CardChanges.end(), code) != CardChanges.end())
        Queue(action, code, change, change);
}

void QueuePostActions(ClientAction& action, const engine::Json& element) {
    // Goes through the members, not through the keys: most elements have few members, and few of those are
    // common keys.
    std::map<size_t, engine::Json> found;
    for (const auto& [code, value] : element.Members()) {
        const auto key = std::find_if(KeysInOrder.begin(), KeysInOrder.end(),
                                      [&](const CommonKey& common) { return common.Code == code; });
        if (key != KeysInOrder.end()) found[static_cast<size_t>(key - KeysInOrder.begin())] = value;
    }
    for (const auto& [place, value] : found) {
        const CommonKey& key = KeysInOrder[place];
        if (key.What == Becomes::One && value) Queue(action, key.Code, value, element);
        if (key.What == Becomes::OneEach)
            for (const engine::Json& each : value.Elements()) Queue(action, key.Code, each, element);
        if (key.What == Becomes::CardChanges)
            for (const engine::Json& change : value.Elements()) QueueCardChange(action, change);
    }
}

// Whether an element answers the order: it cancels the order, or has the order's type and, if it names a
// hero, the order's hero. The "a" of a walk begins with the hero's id.
bool Answers(const engine::Json& element, const ClientAction& order) {
    if (element.Has("cancelCurrentAction")) return true;
    const std::string_view way = element["a"].View(),
                           hero = element.Has("hid") ? element["hid"].View() : way.substr(0, way.find('|'));
    return element["t"].View() == order.Parameters.Get("t") &&
           (hero.empty() || hero == order.Parameters.Get("hid"));
}

// Returns the index of the element that answers the player's order. If none matches, the first element counts
// as the answer; -1 for an empty list.
int32_t FindAnswer(const engine::Json& elements, const ClientAction& order) {
    int32_t index = 0;
    for (const engine::Json& element : elements.Elements()) {
        if (Answers(element, order)) return index;
        ++index;
    }
    return index > 0 ? 0 : -1;
}

bool EndsBattle(std::string_view code) { return code == "eg" || code == "egf"; }

[[maybe_unused]] const bool Used = (ActionKinds::Use(&ActionReader::Instance()), true);

}  // namespace

float ReadSeconds(const engine::Json& value) {
    const float seconds = value.Float();
    return std::isfinite(seconds) ? std::min(seconds, LongestSeconds) : 0;
}

ActionReader& ActionReader::Instance() {
    static ActionReader reader;
    return reader;
}

ActionKinds::Actions ActionReader::Read(const std::shared_ptr<ServerGame>& game, engine::Object& container,
                                        const engine::Json& node, ClientAction* own) {
    const engine::Json elements = node["actions"];
    const int32_t answer = own ? FindAnswer(elements, *own) : -1;
    Actions actions;
    engine::Ref<ClientAction> previous;
    const auto read = [&](const engine::Json& element, int32_t index) {
        const std::string_view code = element["t"].View();
        const ActionTable::Action* kind = ActionTable::FindAction(code);
        if (!kind) return engine::LogWarning(fmt::format("UNKNOWN ACTION TYPE: {}", code));
        const bool isOwn = index == answer;
        ClientAction& action = isOwn ? *own : kind->Create(&container);
        if (!isOwn) actions.emplace_back(action);
        action.Host().SetName(fmt::format("A{}: {}", index, kind->Name));
        action.PreviousAction = previous;
        action.Game = game;
        ReadElement(action, element);
        if (previous) previous->NextAction = action;
        previous = action;
    };
    // The answer to the player's order is read first: the order plays already, and all other actions follow
    // it.
    if (answer >= 0) read(elements[answer], answer);
    int32_t index = 0;
    for (const engine::Json& element : elements.Elements()) {
        if (index != answer) read(element, index);
        ++index;
    }
    return actions;
}

void ActionReader::ReadElement(ClientAction& action, const engine::Json& element) {
    action.JSONNode = element;
    if (element.Has("cancelCurrentAction")) {
        action.CancelAction = true;
        return;
    }
    action.QuestJSONNode = element["qUpd"];
    QueuePostActions(action, element);
    if (element.Has("dtn")) action.ForcedCompletion = ReadSeconds(element["dtn"]);
    action.CanSkip = element["sk"].Int() == 1;
    action.NewGameState = engine::EnumFromText(element["ngs"].View(), GameState::NA);
    engine::Guard("an action's data", [&] { action.DoReadJSON(element); });
    action.ValidFromServer = true;
}

bool ActionReader::IsBlackScreen(const ClientAction& action) const {
    return action.JSONNode["t"].View() == "nblack";
}

bool ActionReader::EndsTurnOrBattle(const ClientAction& action) const {
    const std::string_view code = action.JSONNode["t"].View();
    return code == "etf" || code == "eg";
}

bool ActionReader::MayDecideBattle(const ClientAction& action) const {
    return EndsBattle(action.JSONNode["t"].View()) || action.JSONNode.Has("bid");
}

std::vector<std::string_view> ActionReader::CommonKeys() {
    std::vector<std::string_view> keys;
    for (const CommonKey& key : KeysInOrder) keys.push_back(key.Code);
    return keys;
}

std::vector<std::string_view> ActionReader::CardChangeCodes() {
    return {CardChanges.begin(), CardChanges.end()};
}
