#pragma once
#include "battle/board/PostAction.h"
#include "engine/authored/Registry.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

// All actions and post-actions that the server may send, by their codes. Each class joins with a line in its
// own source file:
//     BATTLE_ACTION("mv", ActionMove);
//     POST_ACTION("dmg", PostActionUpdateDamage);
// A function sets up a post-action that depends on its code, or on more of the element than its own value:
//     POST_ACTION("ds", PostActionDestroy, [](PostActionDestroy& destroy, const engine::Json& element) {
//         destroy.Instant = element["dsins"].Int() == 1;
//     });
class ActionTable {
  public:
    struct Action {
        std::string Name{};  // the name of the action's class
        std::function<ClientAction&(engine::Object* container)> Create{};
    };
    // Creates the post-action from its value, and the element that holds the value.
    using CreatePostAction =
        std::function<void(ClientAction&, const engine::Json& value, const engine::Json&)>;

    static const Action* FindAction(std::string_view code);  // none for an unknown code
    static const CreatePostAction* FindPostAction(std::string_view code);
    static std::vector<std::string> ActionCodes();
    static std::vector<std::string> PostActionCodes();

    template <class T>
    static bool JoinAction(const char* code, const char* name) {
        return Join(code, Action{.Name = name, .Create = [](engine::Object* container) -> ClientAction& {
                                     return ClientAction::CreateAction<T>(container);
                                 }});
    }
    template <class T>
    static bool JoinPostAction(const char* code, void (*prepare)(T&, const engine::Json&) = nullptr) {
        return Join(code, CreatePostAction([prepare](ClientAction& parent, const engine::Json& value,
                                                     const engine::Json& element) {
                        T& postAction = PostAction::CreatePostAction<T>(parent, value);
                        if (prepare) prepare(postAction, element);
                    }));
    }

  private:
    static bool Join(const char* code, Action action);
    static bool Join(const char* code, CreatePostAction create);
};

#define BATTLE_ACTION(code, T) \
    [[maybe_unused]] static const bool ENGINE_JOIN(joined, __COUNTER__) = ActionTable::JoinAction<T>(code, #T)
#define POST_ACTION(code, T, ...)                                         \
    [[maybe_unused]] static const bool ENGINE_JOIN(joined, __COUNTER__) = \
        ActionTable::JoinPostAction<T>(code __VA_OPT__(, ) __VA_ARGS__)
