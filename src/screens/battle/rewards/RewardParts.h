#pragma once
#include "engine/core/Object.h"
#include "foundation/records/JSONSerializable.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

class GUICard;
class ServerCard;
class SoundConfig;
namespace engine {
class Label;
class Sound;
}  // namespace engine

// Functions that several pages of rewards share.
namespace RewardParts {

using CardPointer = std::shared_ptr<ServerCard>;
using Place = engine::Ref<engine::Object>;

inline constexpr float CardWidth = 410;

CardPointer ReadCard(const engine::Json& reward);  // none if the reward is no card, or is damaged
RecordList<ServerCard> ReadCards(const engine::Json& rewards);  // leaves out rewards without a card
void Empty(engine::Object& place);
GUICard& AddCard(engine::Object& place, const CardPointer& card, float width = CardWidth);
// Replaces what is in the place. A tap on the card shows it large.
GUICard& PutCard(engine::Object& place, const CardPointer& card, float width = CardWidth);
// Shows the card's back, and switches its sounds off. It ignores taps until ButtonEnabled(true).
void ShowFaceDown(GUICard& card);
void ShowNumber(GUICard& card);                 // the number of copies, if more than one
void Tilt(engine::Object& place, int degrees);  // randomly, by up to `degrees` to either side

// Shows a text for a moment, `height` above the middle of the place. Returns it.
Place PopUp(const Place& source, engine::Object& place, const std::string& text, float height);
void PlayMusicOnce(const std::shared_ptr<engine::Sound>& piece);
void PlayAtCamera(const std::shared_ptr<engine::Sound>& sound);
void PlayAtCamera(std::shared_ptr<engine::Sound> SoundConfig::*sound);
// Counts from 0, fast at first. A second count of the label replaces the first.
void Count(engine::Label& label, int32_t to, float seconds);

}  // namespace RewardParts
