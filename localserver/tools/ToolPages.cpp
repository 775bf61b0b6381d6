/*
 * Answers the requests of the developers' tools by the name of the page. The pages for reading
 * build their JSON from the loaded world, while an upload is checked for its login, then for its
 * form, and written to one file in the data folder. The replies made here, refusals included, are
 * JSON bodies with a status.
 */
#include "tools/ToolPages.h"

#include "base/Call.h"
#include "base/Files.h"
#include "base/Secrets.h"
#include "battle/cards/CardList.h"
#include "battle/story/Levels.h"
#include "frame/Settings.h"
#include "play/HeroList.h"
#include "play/World.h"

#include <algorithm>

namespace {

constexpr const char* Uploaded = "content.json";

HttpReply Reply(int status, const Json& body) {
    HttpReply reply;
    reply.Status = status;
    reply.Body = body.Print();
    return reply;
}

// Collects the names and images of all crates that levels give: {"crate": its name, "image"}.
void FindCrates(const Json& within, std::map<std::string, std::string>& crates) {
    // A crate name that occurs again takes the image found last, since the map holds one entry for
    // each name.
    if (within.Has("crate")) crates[within["crate"].Text()] = within["image"].Text();
    for (const auto& [key, value] : within.AsMembers()) FindCrates(value, crates);
    for (const Json& item : within.AsItems()) FindCrates(item, crates);
}

Json Crates(const Levels& levels) {
    std::map<std::string, std::string> crates;
    for (const auto& [name, level] : levels.All()) FindCrates(level.Authored(), crates);
    Json list = Json::List();
    for (const auto& [name, image] : crates) list.Add({{"n", name}, {"i", image}});
    return list;
}

Json Faces(const World& world) {
    return {{"cards", world.Cards->Catalogue()},
            {"crates", Crates(*world.Levels)},
            {"heroes", world.Heroes->All(world.Clock.Now())}};
}

// Whether the document is an object of lists: one for each kind of content.
bool IsContent(const Json& document) {
    // An empty object passes as well, since `all_of` holds when there are no elements.
    const Json::Members& kinds = document.AsMembers();
    return document.IsObject() &&
           std::ranges::all_of(kinds, [](const Json::Member& kind) { return kind.Value.IsList(); });
}

HttpReply Upload(const Settings& settings, const HttpRequest& request) {
    if (!ToolPages::MayUpload(settings, request.Authorization)) return Reply(401, {{"error", "LOGIN"}});
    const Json document = Json::Parse(Call::FromHttp(request).FormText("json"));
    if (!IsContent(document)) return Reply(400, {{"error", "JSON"}});
    // Reached only after both checks, so a refused upload leaves the stored file as it is.
    WriteFile(settings.Data / Uploaded, document.Print());
    std::string counts;
    // Builds a summary for the reply, such as "cards 12, heroes 3".
    for (const auto& [kind, entries] : document.AsMembers())
        counts += (counts.empty() ? "" : ", ") + kind + " " + std::to_string(entries.Size());
    return Reply(200, {{"kept", counts}});
}

}  // namespace

bool ToolPages::MayUpload(const Settings& settings, const std::string& authorization) {
    // Without a name or a password in the settings, nobody may upload. Otherwise two empty
    // settings would accept the header made from ":".
    if (settings.UploadUser.empty() || settings.UploadPassword.empty()) return false;
    return IsSameSecret(authorization,
                        "Basic " + Base64(settings.UploadUser + ":" + settings.UploadPassword));
}

HttpReply ToolPages::Answer(const World& world, const Settings& settings, const std::string& page,
                            const HttpRequest& request) {
    if (page == "cards") return Reply(200, Faces(world));
    if (page == "upload" && request.Method == "POST") return Upload(settings, request);
    // An upload with another method than POST ends here too, with 404.
    if (page != "card") return Reply(404, {{"error", "PAGE"}});
    const std::string record = world.Cards->Record(Call::FromHttp(request).Int("id"));
    // An unknown card is no error: its empty record gives [] with status 200.
    return Reply(200, record.empty() ? Json::List() : Json::List({record}));
}
