#include "state/sync/Setting.h"

#include "engine/core/Log.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Preferences.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "foundation/text/Util.h"
#include "net/connector/VaneConnector.h"
#include "net/session/VaneNetwork.h"
#include "state/upward/Records.h"

#include <algorithm>

namespace {

constexpr const char* Owner = "of";

Setting::Fields Read(const engine::Json& node) {
    Setting::Fields fields;
    for (const auto& [name, value] : node.Members()) fields[std::string(name)] = value.TextOr("");
    return fields;
}

void Write(engine::JsonWriter& text, const char* key, const Setting::Fields& fields) {
    text.Key(key).BeginObject();
    for (const auto& [name, value] : fields) text.Member(name, value);
    text.EndObject();
}

const std::string& ValueOf(const Setting::Fields& fields, const std::string& name) {
    static const std::string none;
    const auto found = fields.find(name);
    return found == fields.end() ? none : found->second;
}

// A text by which the session is recognised later, without storing its secret.
std::string SessionMark() {
    return VaneNetwork::Instance ? Util::Md5Sum(VaneNetwork::Instance->SharedID).substr(0, 8) : "";
}

}  // namespace

const std::string& Setting::Shown(const std::string& field) const { return ValueOf(Shown(), field); }

// ---- on the device ----------------------------------------------------------------------------------------

void Setting::Restore() {
    const std::string key = _ways.Record + std::to_string(VaneNetwork::GetUserID());
    if (key == _key) return;
    _key = key;
    _kept = VQPlayerPrefs::GetString(key);
    if (_kept.empty()) return;
    engine::Guard("edits of the last start", [&] {
        const engine::Json left = engine::Json::Parse(_kept);
        _refusedIn = left["refused"].TextOr("");
        _seen = Read(left["seen"]);
        _sent = Read(left["sent"]);
        _wanted = Read(left["wanted"]);
        if (_refusedIn != SessionMark())
            Resume(Read(left["held"]));
        else
            LetGo();  // the session that refused the edit is still valid, so the edit itself was refused
        _isDue = _isResumed = IsEdited();
    });
}

// Brings refused values back. Where the player has set a newer value, it stays, or `Merge` joins the two.
void Setting::Resume(const Fields& held) {
    for (const auto& [name, value] : held) {
        const std::string& seen = ValueOf(_seen, name);
        const auto [own, isHeld] = _wanted.try_emplace(name, value);
        if (isHeld || value == seen) continue;
        if (own->second == seen)
            own->second = value;
        else if (_ways.Merge)
            own->second = _ways.Merge(seen, own->second, value).Value;
    }
}

void Setting::Keep() {
    std::string text;
    if (IsEdited() || !_held.empty()) {
        engine::JsonWriter writer;
        writer.BeginObject();
        Write(writer, "seen", IsEdited() ? _seen : _now);
        Write(writer, "sent", _sent);
        Write(writer, "wanted", _wanted);
        if (!_held.empty()) Write(writer, "held", _held);
        if (!_refusedIn.empty()) writer.Member("refused", _refusedIn);
        text = writer.EndObject().Text();
    }
    if (_key.empty() || text == _kept) return;
    _kept = text;
    VQPlayerPrefs::SetString(_key, text);
    engine::DevicePreferences().Save();
}

void Setting::Hold() {
    _refusedIn = SessionMark();
    _held = _sent;
}

void Setting::LetGo() {
    _refusedIn.clear();
    _held.clear();
    Keep();
}

// ---- the player's edits, and the server's values ----------------------------------------------------------

void Setting::Learn(Fields now) {
    Restore();
    _now = std::move(now);
    if (!_held.empty()) LetGo();
    if (!IsEdited()) return;
    if (_isUnderWay) {
        // Fields that the player has not changed take the new values; the answer decides on the others.
        for (auto& [name, value] : _wanted)
            if (value == ValueOf(_seen, name) && value == ValueOf(_sent, name))
                value = _sent[name] = _seen[name] = ValueOf(_now, name);
        return Keep();
    }
    Merge();
    if (_isDue) Send();
}

void Setting::Set(Fields wanted, const Fields& seen) {
    if (!IsEdited()) _seen = seen.empty() ? _now : seen;
    const bool hasGoneOn = wanted != _wanted;
    _wanted = std::move(wanted);
    if (!_isUnderWay && _wanted == _seen) Drop();
    if (IsEdited() && hasGoneOn && _held.empty()) _refusedIn.clear();
    Keep();
}

void Setting::Save() {
    if (!IsEdited()) return;
    _isDue = true;
    if (!_held.empty() && VaneNetwork::Instance->IsProven()) LetGo();
    if (_isUnderWay || !_held.empty()) return;
    Merge();
    Send();
}

void Setting::Drop() {
    _wanted.clear();
    _seen.clear();
    if (!_isUnderWay) _sent.clear();
    if (_held.empty()) _refusedIn.clear();
    _isDue = _isResumed = false;
    Keep();
}

void Setting::Merge() {
    const Fields before = _wanted;
    bool hasLost = false;
    const bool isAnothers = ValueOf(_seen, Owner) != ValueOf(_now, Owner);
    if (isAnothers) {
        hasLost = _wanted != _seen;
        _wanted = _now;
    }
    for (auto& [name, value] : _wanted) {
        const std::string& now = ValueOf(_now, name);
        // The server's value may be the player's own, if his order has arrived but its answer was lost.
        const bool isOwn = _sent.contains(name) && IsSame(name, _sent[name], now);
        const std::string& base = ValueOf(isOwn ? _sent : _seen, name);
        if (isAnothers || now == base || value == now) continue;
        if (value == base || IsSame(name, value, now)) {
            value = now;
            continue;
        }
        const Choice choice = _ways.Merge ? _ways.Merge(base, value, now) : Choice{now, true};
        value = choice.Value;
        hasLost |= choice.HasLost;
    }
    _sent.clear();
    _seen = _now;
    const bool isOther = _wanted != before;
    const std::string called = hasLost ? _ways.Called() : "";
    End();
    if (hasLost) Tell("Other changes were made to " + called + " at the same time. Some of yours are lost.");
    if (isOther && _ways.Changed) _ways.Changed();
}

void Setting::End() {
    if (IsEdited() && IsSame(_wanted, _now)) Drop();
    Keep();
}

bool Setting::IsSame(const std::string& name, const std::string& one, const std::string& other) const {
    return one == other || (_ways.IsSame && _ways.IsSame(ValueOf(_seen, name), one, other));
}

bool Setting::IsSame(const Fields& one, const Fields& other) const {
    return std::ranges::all_of(one, [&](const auto& field) {
        const auto found = other.find(field.first);
        return found != other.end() && IsSame(field.first, field.second, found->second);
    });
}

void Setting::Tell(const std::string& text) const {
    if (Records::Instance) Records::Instance->Tell({.Title = _ways.Title, .Text = text});
}

// ---- sending the edit -------------------------------------------------------------------------------------

void Setting::Send() {
    if (!IsEdited() || !Records::Instance) return;
    const PackagePointer package = _ways.Order(_now, _wanted);
    const auto alive = [this, life = std::weak_ptr(_life)] { return life.expired() ? nullptr : this; };
    package->CallbackSuccess = [alive, own = package->CallbackSuccess](VanePackage& reply) {
        if (const Setting* self = alive(); self && self->_ways.Gather) self->_ways.Gather();
        if (own) own(reply);
        if (Setting* self = alive()) reply.Error ? self->Refused(reply) : self->Taken();
    };
    package->CallbackError = [alive](const VanePackage& refused) {
        if (const Setting* self = alive(); self && self->_ways.Gather) self->_ways.Gather();
        if (Setting* self = alive()) self->Refused(refused);
    };
    package->Over = [alive, order = ++_order] {  // called even if the request was given up
        if (Setting* self = alive(); self && self->_order == order) self->_isUnderWay = false;
    };
    const bool isSent = Records::Instance->Send(package, [this] {
        _isUnderWay = true;
        _isDue = false;
        _sent = _wanted;
    });
    if (isSent) Keep();
}

void Setting::Taken() {
    for (const auto& [name, value] : _sent) {
        if (ValueOf(_now, name) == ValueOf(_seen, name)) _now[name] = value;  // the answer may leave it out
        if (ValueOf(_wanted, name) == value) _wanted[name] = _now[name];
    }
    _seen = _now;
    _sent.clear();
    _refusedIn.clear();
    _isUnderWay = _isResumed = false;
    End();
    if (_ways.Changed) _ways.Changed();
    Send();  // the player may have changed more meanwhile
}

void Setting::Refused(const VanePackage& refused) {
    _isUnderWay = false;
    if (refused.IsOutdated()) {
        _sent.clear();
        _isDue = true;  // sent again once the server's new values have come
        return Keep();
    }
    const std::string called = _ways.Called();
    const Refusal why = _ways.Explain ? _ways.Explain(refused, _sent, _now) : Refusal{};
    const bool mayBeDone = refused.IsOutcomeUnknown();
    // The server may have carried out the same order when it was sent first, and its answer was lost.
    if (mayBeDone || refused.Retries > 0) Records::Instance->ReloadInfo();
    // The server may have refused only because it has forgotten the session: the edit stays on the device
    // until another request of this session has succeeded.
    if (!mayBeDone && why.Field.empty() && _refusedIn.empty()) {
        Hold();
        Records::Instance->ProveSession([this, life = std::weak_ptr(_life)] {
            if (life.expired() || _held.empty()) return;
            LetGo();
            if (_isDue) Send();
        });
    }
    for (const auto& [name, value] : std::exchange(_sent, {}))
        if ((why.Field.empty() || why.Field == name) && ValueOf(_wanted, name) == value)
            _wanted[name] = ValueOf(_now, name);
    if (!why.IsTold)
        VaneConnector::ShowRefusal(refused,
                                   mayBeDone ? OrderRules::Of(OrderKind::Payment).Told : _ways.Refused);
    // Also a message in the menu: the banner may have gone by behind the loading screen.
    if (std::exchange(_isResumed, false) && !why.IsTold && !mayBeDone)
        Tell("Your changes to " + called + " could not be saved.");
    Merge();
    if (_ways.Changed) _ways.Changed();
    if (!IsEdited()) return;
    _isDue = true;  // sends what the player has changed meanwhile
    if (!_held.empty()) return;
    LetGo();
    Send();
}
