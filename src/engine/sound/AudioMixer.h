#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

// Sources play through a group, and the mixer's parameters set how loud each group is.
class AudioMixer {
  public:
    struct Group {
        std::string Name{};
        std::string Parameter{};         // the mixer's parameter for the group's volume in decibels
        std::shared_ptr<Group> Above{};  // a group whose volume also applies to this one
        const AudioMixer* Mixer = nullptr;
        float Gain() const;
        // "main/Ambience": a group of assets/mixers/main.xml.
        static std::shared_ptr<Group> Load(std::string_view name);
    };

    // assets/mixers/<name>.xml: <mixer><group name="Ambience" volume="VolumeAmbience" above="Sound"/></mixer>
    static std::shared_ptr<AudioMixer> Load(std::string_view name);

    std::shared_ptr<Group> Find(std::string_view group) const;
    void SetFloat(std::string_view parameter, float decibels);  // 0: unchanged; -80: silent
    float GetFloat(std::string_view parameter) const;

  private:
    std::map<std::string, std::shared_ptr<Group>, std::less<>> _groups{};
    std::map<std::string, float, std::less<>> _parameters{};
};

}  // namespace engine
