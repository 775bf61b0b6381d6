#include "frame/OldFolder.h"

#include "base/Files.h"

#include <cstdio>
#include <sstream>

namespace {

void TellUnreadable(const std::filesystem::path& file) {
    std::fprintf(stderr, "%s cannot be read: the server goes on without it\n", file.c_str());
}

// Reads a file whose first line has everything, and each further line a change.
Json ReadLines(const std::filesystem::path& file) {
    Json state = Json::Object();
    const auto text = ReadFile(file);
    if (!text) return state;
    std::istringstream lines(*text);
    bool isWhole = !text->empty();
    for (std::string line; std::getline(lines, line);) {
        const Json change = Json::Parse(line);
        // The last line may be incomplete, if the server was stopped while it wrote.
        isWhole &= !change.IsNull() || (lines.eof() && state.Size() > 0);
        state.Patch(change.IsNull() ? Json::Object() : change);
    }
    if (!isWhole) TellUnreadable(file);
    return state;
}

Json ReadWhole(const std::filesystem::path& file) {
    const auto text = ReadFile(file);
    Json state = Json::Parse(text.value_or(""));
    if (text && state.IsNull()) TellUnreadable(file);
    return state;
}

void AddAll(std::map<std::string, Json>& shelf, const Json& records) {
    for (const auto& [key, record] : records.AsMembers()) shelf[key] = record;
}

// Adds the records of a list, whose keys stand in the records under `name`.
void AddListed(std::map<std::string, Json>& shelf, const Json& records, const char* name) {
    for (const Json& record : records.AsItems()) shelf[record[name].Text()] = record;
}

void AddChat(Content& content, const Json& chat) {
    // Ten digits, like all later numbers: the keys are sorted as texts.
    constexpr int FirstNumber = 1'000'000'000;
    for (const Json& userID : chat["public"].AsItems()) content["listeners"][userID.Text()] = 1;
    for (const auto& [channel, lines] : chat["messages"].AsMembers()) {
        int number = FirstNumber;
        for (const Json& line : lines.AsItems())
            content["chat"][channel + "/" + std::to_string(number++)] = line;
    }
}

}  // namespace

Content ReadOldFolder(const std::filesystem::path& folder) {
    Content content;
    const Json accounts = ReadLines(folder / "accounts.json");
    AddListed(content["accounts"], accounts["accounts"], "uid");
    AddAll(content["accounts"], accounts["players"]);
    for (const char* shelf : {"devices", "generated", "logins", "proofs"})
        AddAll(content[shelf], accounts[shelf]);

    if (std::filesystem::is_directory(folder / "players"))
        for (const auto& entry : std::filesystem::directory_iterator(folder / "players")) {
            if (entry.path().extension() != ".json") continue;
            if (Json player = ReadWhole(entry.path()); !player.IsNull())
                content["players"][entry.path().stem().string()] = std::move(player);
        }

    const Json clans = ReadWhole(folder / "clans.json");
    AddListed(content["clans"], clans["clans"], "id");
    if (!clans.IsNull()) content["clanNumbers"]["last"] = clans["next"].Int(1) - 1;
    const Json letters = ReadWhole(folder / "messages.json");
    AddListed(content["letters"], letters["messages"], "ID");
    AddAll(content["ignored"], letters["ignored"]);
    AddChat(content, ReadWhole(folder / "chat.json"));
    return content;
}
