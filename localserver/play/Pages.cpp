#include "play/Pages.h"

#include "base/Call.h"
#include "frame/World.h"

namespace PlayPages {

Json Answer(World& world, const Session& session, const Call& call) {
    const std::string action = call.Text("a");
    const std::int64_t now = world.Clock.Now();
    if (action == "messages") return world.Messages.Answer(session.UserID, call, now);
    if (action == "chat") {
        const Account* account = world.Accounts.Find(session.UserID);
        return {{"msg", world.Chat.Say({session.UserID, account->Name, session.ID}, call.Text("channel"),
                                       call.Text("text"), now)}};
    }
    if (action == "fullinfo") return {{"ini", {{"quest", world.Quests.Section(session.UserID, now)}}}};
    if (action == "questupdate") return {{"quest", world.Quests.Section(session.UserID, now)}};
    return Json::Object();
}

}  // namespace PlayPages
