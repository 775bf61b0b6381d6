#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/render/Model.h"

#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class ModelInstance;

// Plays a model's clips by name, one at a time with a cross-fade between them. A clip that does not loop
// holds its last pose and counts as not playing any more. At speed 0 a clip never ends, and the clips queued
// behind it wait.
class ClipPlayer : public Component {
  public:
    std::string First{};  // the clip that starts if this component is switched on before any Play()
    bool Unscaled = false;
    float Fade = 0;  // seconds of cross-fade when Play() starts a clip

    bool Has(std::string_view clip) const;
    float Length(std::string_view clip) const;  // at speed 1; 0 for a clip that the model lacks
    const ModelClip* Find(std::string_view clip) const;

    // Plays at once and drops the queue. A clip that the model lacks changes nothing: returns false and
    // logs an error, once for each model and clip. For an empty name it logs nothing.
    bool Play(std::string_view clip) { return CrossFade(clip, Fade); }
    bool CrossFade(std::string_view clip, float seconds);
    // Goes to the clip's last pose, in `Fade` seconds. A looping clip goes on from there.
    void PlayEnd(std::string_view clip);
    // Plays the clip at once if none plays, else after the current one and the clips queued before. A looping
    // clip ends with its current round if another one is queued.
    bool Queue(std::string_view clip, float fadeSeconds = 0);
    void Stop();  // holds the current pose, once a cross-fade has ended

    bool IsPlaying() const { return _playing && !_over; }
    bool IsPlaying(std::string_view clip) const { return IsPlaying() && _playing->Name == clip; }
    // The clip that plays or whose pose is held; empty before the first clip.
    std::string Current() const { return _playing ? _playing->Name : ""; }

    // Speed and looping are kept for each clip, also while another one plays.
    float Speed(std::string_view clip) const;
    void SetSpeed(std::string_view clip, float speed);
    void SetLoops(std::string_view clip, bool loops);
    void SetNormalisedTime(std::string_view clip, float part);  // 0 to 1; does nothing unless it is Current()

    void OnEnabled() override;
    void Step();

  private:
    struct Settings {
        float Speed = 1;
        int Loops = -1;  // -1: as the model says
    };
    struct Pose {
        glm::vec3 Position{0};
        glm::quat Rotation{1, 0, 0, 0};
        glm::vec3 Scale{1};
    };
    struct Queued {
        std::string Clip{};
        float Fade = 0;
    };

    ModelInstance* Instance() const;
    const ModelClip* FindWanted(std::string_view clip) const;
    bool Loops(const ModelClip& clip) const;
    void Begin(const ModelClip& clip, float fade);
    void Write();
    std::vector<Pose> PoseAt(const ModelClip& clip, float time) const;

    mutable Ref<ModelInstance> _instance{};
    std::shared_ptr<Model> _model{};  // keeps the clip alive
    const ModelClip* _playing = nullptr;
    float _time = 0, _fade = 0, _faded = 0;
    bool _over = false;
    std::vector<Pose> _from{};
    std::deque<Queued> _queue{};
    std::map<std::string, Settings, std::less<>> _settings{};
};

namespace ClipPlayers {
void Step();
}

}  // namespace engine
