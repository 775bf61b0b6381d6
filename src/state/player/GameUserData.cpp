/*
 * Remembers for the signed-in user which helps and cards he has seen, his counters and his last
 * area. The public methods call Load first, which reads the device's record when the user has
 * changed, so callers needn't care about the order. Changes are made in memory, and Save writes
 * the whole record. Helps alone also go to the server: SetTutorialSeen sends each new one, and
 * LoadRemote adds those the server knows to the set on every connection.
 */
#include "state/player/GameUserData.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Untold.h"
#include "engine/data/Preferences.h"
#include "foundation/device/SaveObject.h"
#include "foundation/records/JSONSerializable.h"
#include "net/session/VaneNetwork.h"

AUTHORED(GameUserData, Component);

namespace {

// Each user has a record of his own, so several players can share a device.
std::string RecordKey(int32_t user) { return "uData" + std::to_string(user); }

}  // namespace

engine::Ref<GameUserData> GameUserData::Instance;

void GameUserData::OnCreated() {
    // Only the component that has become the Instance registers its Save; a second one must not
    // write its own empty data over the record.
    if (engine::BecomeInstance(*this)) engine::Untold::Keep(*this, [this] { Save(); });
}

void GameUserData::OnStarted() {
    if (!VaneNetwork::Instance) return;
    VaneNetwork::Instance->SubscribeStatusUpdated.Subscribe(*this, [this](ServerStatus status, auto&&...) {
        if (status != ServerStatus::connected) return;
        // Load must come before LoadRemote: on a change of player it clears the former player's
        // helps, and would otherwise clear what the reply has added.
        Load();
        LoadRemote();
    });
}

// ---- the record on this device ----------------------------------------------------------------------------

void GameUserData::Load() {
    const int32_t user = VaneNetwork::GetUserID();
    // IDs below 1 have no record. For the same user the record isn't read twice, since that would
    // undo changes that are not saved yet.
    if (user < 1 || _loadedUser == user) return;
    // Helps noted before the first player was loaded are kept, and the record's are added to them.
    // Cards, counters and the area are replaced in every case.
    if (_loadedUser) _tutorialsSeen.clear();  // these belong to another player
    _loadedUser = user;
    // A player without a record gets an empty one here, so that the lines below also reset what
    // the former player has left in the fields.
    const SaveObject record = SaveObject::Load(RecordKey(user)).value_or(SaveObject(RecordKey(user)));
    _cardsSeenPlayed.clear();
    for (const std::string& card : record.GetList<std::string>("cardsSeen")) _cardsSeenPlayed.insert(card);
    AddSeen(record.GetList<std::string>("tutSeen"));
    _lastArea = record.GetInt("lastArea");
    _counters = record.GetDictionary<std::string, int32_t>("counts");
}

void GameUserData::Save() {
    Load();
    // Load leaves the former player's data in place when the current ID is below 1. The IDs differ
    // then, and nothing is written.
    if (!_loadedUser || _loadedUser != VaneNetwork::GetUserID()) return;
    SaveObject record(RecordKey(*_loadedUser));
    record.Set("cardsSeen", _cardsSeenPlayed);
    record.Set("tutSeen", _tutorialsSeen);
    record.SetInt("lastArea", _lastArea);
    record.SetDictionary("counts", _counters);
    record.Save();
    engine::DevicePreferences().Save();
}

// Only adds, so the device's helps and the server's are united, whichever comes first. Names that
// this build doesn't know turn into NA and are skipped.
void GameUserData::AddSeen(const std::vector<std::string>& names) {
    for (const std::string& name : names)
        if (const HelpTrigger trigger = engine::EnumFromName(name, HelpTrigger::NA);
            trigger != HelpTrigger::NA)
            _tutorialsSeen.insert(trigger);
}

// ---- the record on the server -----------------------------------------------------------------------------

void GameUserData::LoadRemote() {
    // Sets the flag and tests its old value in one step: while a request is under way, a second
    // call does nothing. Both callbacks have to clear the flag, or the helps would never be asked
    // for again.
    if (std::exchange(_loadingRemote, true)) return;
    const PackagePointer package = VanePackage::Make("play", OrderKind::Refresh);
    package->AddValue("a", "userdata");
    package->AddValue("action", "load");
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage& reply) {
        // The reply may come after this component is gone.
        if (!self) return;
        self->_loadingRemote = false;
        const engine::Json seen = reply.ResponseJSON["udata"]["tu"];
        // A reply without a list of helps leaves the set as it is. The additions reach the
        // device's record with the next Save.
        if (seen.IsArray()) self->AddSeen(JSONHelper::MakeStringListFromJSON(seen));
    };
    package->CallbackError = [self = engine::Ref(*this)](VanePackage&) {
        if (self) self->_loadingRemote = false;  // loaded again at the next sign-in
    };
    VaneNetwork::Instance->SessionSend(package);
}

bool GameUserData::HasSeendTutorialBefore(HelpTrigger trigger) {
    // Until the server's reply has come, the answer rests on what this device knows.
    Load();
    return _tutorialsSeen.contains(trigger);
}

void GameUserData::SetTutorialSeen(HelpTrigger trigger) {
    Load();
    // A help that is known already is neither sent nor saved again, so callers may report it
    // repeatedly.
    if (!_tutorialsSeen.insert(trigger).second) return;
    if (VaneNetwork::Instance) {
        // Without a `SyncLockKey`: the request for one help may still wait for its next attempt when the next
        // help comes.
        const PackagePointer package = VanePackage::Make("play", OrderKind::Setting);
        package->AddValue("a", "userdata");
        package->AddValue("action", "save");
        package->AddValue("type", "tutorial");
        package->AddValue("val", engine::EnumName(trigger));
        package->CallbackError = VanePackage::CallbackNoAction;
        // The help is in the set before this and stays there if the request fails, so this device
        // won't show it again.
        VaneNetwork::Instance->SessionSend(package);
    }
    // Saved at once, unlike cards and counters, which wait for a call of Save.
    Save();
}

// ---- cards, counters --------------------------------------------------------------------------------------

bool GameUserData::HasSeendCardBefore(int32_t cardId, std::string_view kind) {
    Load();
    // The kind and the number form one key: kind "x" and card 12 give "x12". HasSeendCard builds
    // it in the same way, so both need the same spelling of the kind.
    return _cardsSeenPlayed.contains(std::string(kind) + std::to_string(cardId));
}

void GameUserData::HasSeendCard(int32_t cardId, std::string_view kind) {
    Load();
    _cardsSeenPlayed.insert(std::string(kind) + std::to_string(cardId));
}

int32_t GameUserData::GetCounter(std::string_view name) {
    Load();
    return _counters.Get(name, -1);
}

void GameUserData::IncreaseCounter(std::string_view name, int32_t value) {
    // Without this, the first Load for the player would come later and replace the counters, and
    // the change would be lost. The same holds for the other setters.
    Load();
    _counters[name] += value;
}

void GameUserData::SetCounter(std::string_view name, int32_t value) {
    Load();
    _counters.Set(name, value);
}

int32_t GameUserData::LastPlayedAreaID() {
    Load();
    return _lastArea;
}

void GameUserData::SetLastPlayedAreaID(int32_t area) {
    Load();
    _lastArea = area;
}
