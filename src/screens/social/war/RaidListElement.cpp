#include "screens/social/war/RaidListElement.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/ui/Label.h"
#include "foundation/records/HashFunction.h"
#include "foundation/text/Util.h"
#include "state/war/WarRecords.h"

AUTHORED(RaidListElement, ListItem, TitleLabel, TimeLabel, WonLabel, ScoreLabel, GoldLabel, Gold, Blood);

namespace {

std::string TimeAgo(const ServerWarRaidInfo& raid) {
    const int64_t seconds = (engine::Clock::LocalNow() - raid.RealTime) / engine::Clock::TicksPerSecond;
    if (seconds <= 0) return "Now";
    return Util::SecondsToString(seconds, 1, "", Util::TimeStringUnit::Long) + " ago";
}

}  // namespace

void RaidListElement::DoSetDisplayObject(const ListObject& object, int) {
    _raid = object.As<ServerWarRaidInfo>();
    RefreshDisplayObject();
}

void RaidListElement::RefreshDisplayObject() {
    if (!_raid) return;
    ShowAttacker();
    TimeLabel->SetText(TimeAgo(*_raid));
    WonLabel->SetText(_raid->Win ? "<#00C000FF>Won</color>" : "<#DF0000FF>Lost</color>");
    ScoreLabel->SetText(std::string("<sprite name=\"war\" color=#FFD636FF>") +
                        (_raid->ScoreMod >= 1 ? "+" : "") + Util::ToGUI(_raid->ScoreMod));
    Gold->SetActive(_raid->Gold != 0);
    GoldLabel->SetText(Util::ToGUI(_raid->Gold));
    PlaceBlood();
}

void RaidListElement::ShowAttacker() const {
    std::string title = Util::Foreign(_raid->AttackerName);
    if (_raid->AttackerRank > 0) title += " (#" + Util::ToGUI(_raid->AttackerRank) + ")";
    if (_raid->AttackerClanID > 0 && !_raid->AttackerClanName.empty())
        title += "\n<size=-10><#C3BDB2FF>" + Util::Foreign(_raid->AttackerClanName);
    TitleLabel->SetText(title);
}

void RaidListElement::PlaceBlood() const {
    static const XXHash hash(754562);
    const int32_t time = _raid->Time;
    Blood->Transform().SetLocalPosition({hash.Range(-200, 200, time), hash.Range(-100, 100, time - 843), 0});
    Blood->Transform().SetLocalAngles({0, 0, hash.Range(0, 360, time - 3453)});
}
