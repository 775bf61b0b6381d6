/*
 * Carries the player's changes to his clan's rules and to his lent hero through two Setting
 * objects, which hold them as text fields. Learn and LearnHero feed in the known state, Set and
 * Lend store what the player wants, and the Order callbacks build the request from the difference
 * or the new value. If the rules are refused, Explain chooses between asking the player again and
 * reporting the loss. The callbacks capture this object, so it must stay at its address.
 */
#include "state/clan/ClanEdits.h"

#include "engine/data/Unicode.h"
#include "foundation/text/Util.h"

namespace {

constexpr const char *Of = "of", *Message = "msg", *Description = "desc", *Invite = "invite",
                     *Score = "reqWarScore", *Hero = "heroid";
constexpr const char* NoClan = "0";
// Error code if another member has changed the clan's message meanwhile. The error text is his message.
constexpr const char* WrittenOver = "CLANMSG";

// The rules under the names that requests use.
Setting::Fields Write(const std::string& clan, const ClanEdits::Rules& rules) {
    // The names of scores begin with a letter because an enumerator cannot begin with a digit. It
    // is cut off here, so p1200 is sent as "1200", and Shown puts it back.
    return {{Of, clan},
            {Message, rules.Message},
            {Description, rules.Description},
            {Invite, engine::ToLower(engine::EnumName(rules.Invite))},
            {Score, engine::EnumName(rules.ReqWarScore).substr(1)}};
}

PackagePointer MakeOrder() {
    PackagePointer package = VanePackage::Make("play", OrderKind::Setting);
    package->AddValue("a", "clan");
    package->AddValue("type", "save");
    return package;
}

}  // namespace

// The reference to clanHero is kept in a callback, so the variable must outlive this object.
ClanEdits::ClanEdits(int32_t& clanHero)
    : _rules({.Record = "clanRules",
              .Title = "Clan",
              .Called = [] { return "your clan"; },
              .Refused = "Clan Changes Failed",
              .Order = [this](const auto& now, const auto& wanted) { return RulesOrder(now, wanted); },
              .Changed = [this] { Changed.Raise(); },
              .Explain = [this](const auto& refused, const auto& sent,
                                const auto& now) { return Explain(refused, sent, now); }}),
      _hero({.Record = "clanHero",
             .Title = "Clan Support",
             .Called = [] { return "your choice of a hero"; },
             .Refused = "Clan Changes Failed",
             .Order =
                 [](const auto&, const auto& wanted) {
                     PackagePointer package = MakeOrder();
                     package->AddValue(Hero, wanted.at(Hero));
                     return package;
                 },
             .Changed =
                 [this, &clanHero] {
                     // While the choice still counts as edited, clanHero keeps its old value,
                     // although LentHero reads the field as shown.
                     if (!_hero.IsEdited()) clanHero = LentHero();
                     Changed.Raise();
                 }}) {}

void ClanEdits::Learn(const ServerClan* clan) {
    // Without a clan the default record takes its place. Its ClanID 0 becomes the "0" that Explain
    // compares with NoClan.
    const ServerClan none;
    const ServerClan& now = clan ? *clan : none;
    _rules.Learn(
        Write(std::to_string(now.ClanID), {now.Message, now.Description, now.Invite, now.ReqWarScore}));
}

void ClanEdits::LearnHero(int32_t lent) { _hero.Learn({{Hero, std::to_string(lent)}}); }

ClanEdits::Rules ClanEdits::Shown() const {
    return {_rules.Shown(Message), _rules.Shown(Description),
            engine::EnumFromText(_rules.Shown(Invite), ServerClan::InviteType::Open),
            engine::EnumFromName("p" + _rules.Shown(Score), ServerClan::ReqWarScoreType::p0)};
}

// Rules has no field for the clan, so the id is carried over from the present fields.
void ClanEdits::Set(const Rules& rules) { _rules.Set(Write(_rules.Shown(Of), rules)); }

void ClanEdits::SetMessage(const std::string& message, const std::string& before) {
    // Starts from the shown rules, so that the player's other edits are not lost.
    Rules rules = Shown();
    rules.Message = message;
    // RulesOrder sends this as "msgBefore" instead of the message last learned, which may be newer
    // than the one the player read.
    _messageBefore = before;
    Set(rules);
}

int32_t ClanEdits::LentHero() const { return Util::ToInt(_hero.Shown(Hero)); }

void ClanEdits::Lend(int32_t hero) {
    _hero.Set({{Hero, std::to_string(hero)}});
    _hero.Save();
}

void ClanEdits::Save() { _rules.Save(); }

PackagePointer ClanEdits::RulesOrder(const Setting::Fields& now, const Setting::Fields& wanted) const {
    PackagePointer package = MakeOrder();
    package->AddValue("settings", 1);
    // Only changed fields are sent, so that a new description, for example, does not overwrite an
    // invite rule that another member has set meanwhile.
    for (const char* name : {Message, Description, Invite, Score})
        if (wanted.at(name) != now.at(name)) package->AddValue(name, wanted.at(name));
    if (wanted.at(Message) != now.at(Message))
        package->AddValue("msgBefore", _messageBefore.value_or(now.at(Message)));
    package->AddValue("ofClan", wanted.at(Of));  // in case the player has changed his clan meanwhile
    return package;
}

Setting::Refusal ClanEdits::Explain(const VanePackage& refused, const Setting::Fields& sent,
                                    const Setting::Fields& now) const {
    const bool isWrittenOver = refused.ErrorCode == WrittenOver;
    // The question comes first: if AskAgain can put it to the player, his message is not reported
    // as refused.
    if (isWrittenOver && AskAgain && AskAgain(sent.at(Message), refused.ErrorText)) return {Message, true};
    // Nothing is reported once the player has no clan. After an overwritten message, the error
    // text holds the standing one, since the learned fields may be older. Only the two texts are
    // filled in; the other fields of both arguments keep their defaults.
    if (now.at(Of) != NoClan && Refused)
        Refused({sent.at(Message), sent.at(Description)},
                {isWrittenOver ? refused.ErrorText : now.at(Message), now.at(Description)});
    return {isWrittenOver ? Message : ""};
}
