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

// What several pages of rewards do alike.
namespace RewardParts {

using CardPointer = std::shared_ptr<ServerCard>;
using Place = engine::Ref<engine::Object>;

inline constexpr float CardWidth = 410;

CardPointer ReadCard(const engine::Json& reward);               // none if it yields no card, or is damaged
RecordList<ServerCard> ReadCards(const engine::Json& rewards);  // only those that there are
void Empty(engine::Object& place);
GUICard& AddCard(engine::Object& place, const CardPointer& card, float width = CardWidth);
// In the place of what lay there. A tap shows it large.
GUICard& PutCard(engine::Object& place, const CardPointer& card, float width = CardWidth);
// It can't be tapped until somebody turns it, who also has the sound for that.
void ShowFaceDown(GUICard& card);
void ShowNumber(GUICard& card);                 // how many there are of it, if more than one
void Tilt(engine::Object& place, int degrees);  // by chance, up to so much to either side

// A text that jumps out and is gone, so far above the middle of the place.
void PopUp(const Place& source, engine::Object& place, const std::string& text, float height);
void PlayMusicOnce(const std::shared_ptr<engine::Sound>& piece);
void PlayAtCamera(const std::shared_ptr<engine::Sound>& sound);
void PlayAtCamera(std::shared_ptr<engine::Sound> SoundConfig::*sound);
// Counts from 0, fast at first. A second count of the label replaces the first.
void Count(engine::Label& label, int32_t to, float seconds);

}  // namespace RewardParts
