#pragma once
#include "engine/core/Component.h"

#include <map>
#include <string>

namespace engine {
class TextInput;
}

// Keeps texts that a player has typed and not sent. They are filled in again when he comes back to the same
// input, even after the scene was loaded anew, but not after a restart of the game.
class Drafts : public engine::Component {
  public:
    // Fills the input with the player's draft for `about`, or else with the given text. From now on, what he
    // types there is kept.
    static void Show(engine::TextInput& input, const std::string& about, const std::string& otherwise = {});
    // Keeps a text that was sent and refused.
    static void Keep(const std::string& about, const std::string& words);
    static void Forget(const std::string& about);  // called when a text was sent or given up

  private:
    using Words = std::map<std::string, std::string>;
    static Drafts& Instance();

    std::map<int32_t, Words> _words{};  // by player: several may play on this device
    // The player to whom each draft was shown last. Another one may have signed in since.
    std::map<std::string, int32_t> _whose{};
};
