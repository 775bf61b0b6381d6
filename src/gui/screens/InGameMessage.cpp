/*
 * Shows a short text by activating its object, counts its time down frame by frame and then hides
 * it, through the animator if that is ready or else at once. A flag tells messages without a time
 * limit from passing ones, and only passing ones are put away when the object is disabled.
 */
#include "gui/screens/InGameMessage.h"

#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/ui/Label.h"
#include "foundation/sound/AudioUtil.h"

AUTHORED(InGameMessage, GUIElement, Title, SubTitle, SubtitleContainer, Animator, Sounds, PlaySound);

void InGameMessage::Show(const std::string& title, const std::string& subTitle, float seconds, float scale) {
    Title->SetText(title);
    _timer = seconds;
    _stays = seconds <= 0;
    if (engine::Object* content = Host().Child(0)) content->Transform().SetLocalScale(scale);
    if (SubTitle) {
        SubtitleContainer->SetActive(!subTitle.empty());
        SubTitle->SetText(subTitle);
    }
    Host().SetActive(true);
    if (Animator && Animator->IsReady()) Animator->SetBool("Hide", false);
}

void InGameMessage::OnFrame() {
    // Without a time limit the timer starts at 0 or below, so it never runs out here. After it has
    // run out, this also keeps Hide from being called again each frame.
    if (_timer <= 0) return;
    _timer -= engine::Clock::Delta();
    if (_timer <= 0) Hide();
}

void InGameMessage::Hide() {
    // From now on the message counts as passing, so OnDisabled puts it away even if the hide
    // animation is cut short.
    _stays = false;
    if (Animator && Animator->IsReady())
        Animator->SetBool("Hide", true);
    else
        HideNow();
}

void InGameMessage::HideNow() { Host().SetActive(false); }

void InGameMessage::HidePassing() {
    if (!_stays) HideNow();
}

// Hides a message with a time limit, so that it does not come back with its screen.
void InGameMessage::OnDisabled() { HidePassing(); }

void InGameMessage::PlaySound(int index) {
    if (index >= 0 && index < static_cast<int>(Sounds.size()))
        AudioUtil::PlayClip2D(Sounds[static_cast<size_t>(index)], 1);
}
