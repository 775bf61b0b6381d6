#include "battle/actions/reading/ActionTable.h"

#include <map>

namespace {

template <class T>
using Table = std::map<std::string, T, std::less<>>;

// These two functions make their tables at the first call, when a class joins, which is before main().
Table<ActionTable::Action>& Actions() {
    static Table<ActionTable::Action> actions;
    return actions;
}
Table<ActionTable::CreatePostAction>& PostActions() {
    static Table<ActionTable::CreatePostAction> postActions;
    return postActions;
}

template <class T>
const T* Find(const Table<T>& table, std::string_view code) {
    const auto found = table.find(code);
    return found == table.end() ? nullptr : &found->second;
}

template <class T>
std::vector<std::string> Codes(const Table<T>& table) {
    std::vector<std::string> codes;
    for (const auto& [code, kind] : table) codes.push_back(code);
    return codes;
}

}  // namespace

const ActionTable::Action* ActionTable::FindAction(std::string_view code) { return Find(Actions(), code); }

const ActionTable::CreatePostAction* ActionTable::FindPostAction(std::string_view code) {
    return Find(PostActions(), code);
}

std::vector<std::string> ActionTable::ActionCodes() { return Codes(Actions()); }

std::vector<std::string> ActionTable::PostActionCodes() { return Codes(PostActions()); }

bool ActionTable::Join(const char* code, Action action) {
    return Actions().emplace(code, std::move(action)).second;
}

bool ActionTable::Join(const char* code, CreatePostAction create) {
    return PostActions().emplace(code, std::move(create)).second;
}
