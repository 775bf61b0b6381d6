/*
 * Creates speech bubbles below its own object and finds them there again, so it keeps no list of
 * them. Show clears the bubbles without a time limit, picks a template by type and starts a new
 * bubble from it.
 */
#include "screens/battle/story/SpeechBubbleManager.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"

#include <algorithm>
#include <utility>

AUTHORED(SpeechBubbleManager, GUIElement, BubbleDefault, BubbleDead, BubbleDemon, BubbleElf, BubbleElfSpell,
         BubbleFae, BubbleMage, BubbleOrc);

engine::Ref<SpeechBubbleManager> SpeechBubbleManager::Instance;

void SpeechBubbleManager::DoAwake() {
    if (!engine::BecomeInstance(*this)) return;
    _bubbles = {{"D", BubbleDefault},     {"DEAD", BubbleDead}, {"DEM", BubbleDemon}, {"ELF", BubbleElf},
                {"ELFS", BubbleElfSpell}, {"FAE", BubbleFae},   {"MAGE", BubbleMage}, {"ORC", BubbleOrc}};
}

void SpeechBubbleManager::Show(engine::Object& target, const std::string& text, const std::string& type,
                               float seconds, SpeechBubble::Callback timerCallback) {
    // Comes before the check below, so old bubbles go even if no new one can be shown. In that
    // case timerCallback is never called.
    Clear(false);
    if (!Host().IsActiveInTree()) return;  // another screen covers the board
    const auto style = _bubbles.find(type);
    // An unknown type gets the default bubble, the same as "D".
    const Template& kind = style != _bubbles.end() ? style->second : BubbleDefault;
    SpeechBubble& bubble = InstantiateElement(*kind, &Host());
    bubble.Show(target, text, seconds, std::move(timerCallback));
}

bool SpeechBubbleManager::IsSpeaking() const { return Host().GetBelow<SpeechBubble>() != nullptr; }

bool SpeechBubbleManager::IsSpeaking(const engine::Object& speaker) const {
    const auto bubbles = Host().GetAllBelow<SpeechBubble>();
    // Compares addresses, so the speaker must be the very object that the bubble follows.
    return std::ranges::any_of(bubbles,
                               [&](const SpeechBubble* bubble) { return bubble->Target == &speaker; });
}

void SpeechBubbleManager::Clear(bool force) {
    for (SpeechBubble* bubble : Host().GetAllBelow<SpeechBubble>(engine::Parts::All)) bubble->Hide(force);
}
