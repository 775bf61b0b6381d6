#pragma once
#include "engine/core/Component.h"

#include <map>
#include <string>

namespace engine {
class TextInput;
}

// The words that a player has typed into one box or another and not sent. He finds them when he comes back to
// it, also after the scene was loaded anew. They end with the game.
class Drafts : public engine::Component {
  public:
    // The input shows what the player had typed for this, or else the given text; from now on its words are
    // kept.
    static void Show(engine::TextInput& input, const std::string& about, const std::string& otherwise = {});
    static void Keep(const std::string& about, const std::string& words);  // sent, and refused
    static void Forget(const std::string& about);                          // sent, or given up

  private:
    using Words = std::map<std::string, std::string>;
    static Drafts& Instance();

    std::map<int32_t, Words> _words{};  // several may play on this device
    // Who was playing when each was shown last. By now the player may be somebody else.
    std::map<std::string, int32_t> _whose{};
};
