/*
 * Writes music, ambience and effects as Ogg files into a build folder. Each file is added to a
 * workshop as a path, a text and a function that returns its bytes. Two rounds are needed, because
 * music that belongs in both places is copied from the finished files of the first round. Any
 * exception ends the program with a message and the code 1.
 */
#include "common/Canvas.h"
#include "common/Workshop.h"
#include "sounds/effects/Effect.h"
#include "sounds/kit/OggFile.h"
#include "sounds/music/Ambience.h"
#include "sounds/music/Performance.h"

#include <algorithm>
#include <iostream>
#include <set>

namespace {

constexpr double MusicQuality = 0.5;
constexpr double EffectQuality = 0.5;
constexpr double AmbienceQuality = 0.1;  // wind and water, far below the music

// OnlyInBundle is music that only servers name: it does not ship with the client. AlsoInBundle is in the
// bundle and ships with the client, which plays some of it before it has the bundle. All other music only
// ships with the client.
const std::set<std::string> OnlyInBundle{"battle_crypt", "battle_wild", "battle_water", "battle_castle"},
    AlsoInBundle{"menu_theme", "map_theme", "battle_road"};

std::string EncodeStereo(const sound::Stereo& sound, double quality = MusicQuality) {
    return sound::EncodeOgg({&sound.Left, &sound.Right}, quality);
}

// The faults are gathered before throwing, so that one run names them all. A score with a fault is
// never performed.
std::string PlayScore(const std::string& name, const std::string& text) {
    const sound::Score score = sound::ReadScore(name, text);
    std::string faults;
    for (const std::string& fault : FindFaults(score)) faults += "\n  " + fault;
    if (!faults.empty()) throw std::runtime_error("this score breaks the rules:" + faults);
    return EncodeStereo(Perform(score));
}

void Make(const std::filesystem::path& scores, const std::filesystem::path& build) {
    const std::filesystem::path bundle = build / "bundles/music", shipped = build / "shipped";
    // The second argument is the content of the running program itself, read through a path that
    // Linux provides.
    art::Workshop workshop(build / "sounds.ledger", art::ReadWhole("/proc/self/exe"));
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(scores))
        if (entry.path().extension() == ".score") files.push_back(entry.path());
    // The longest first, so that none is left to finish alone at the end.
    std::sort(files.begin(), files.end(), [](const auto& a, const auto& b) {
        // The sizes are swapped to sort downwards, while the paths are not. Files of equal size
        // thus follow their names, and the order doesn't depend on how the folder is listed.
        return std::pair(file_size(b), a) < std::pair(file_size(a), b);
    });
    for (const std::filesystem::path& file : files) {
        const std::string name = file.stem(), text = art::ReadWhole(file);
        const bool isInBundle = OnlyInBundle.count(name) + AlsoInBundle.count(name) > 0;
        const std::filesystem::path folder = isInBundle ? bundle : shipped / "music";
        // The function holds copies of name and text, since the loop's own variables are gone when
        // Run is called.
        workshop.Add(folder / (name + ".ogg"), text, [name, text] { return PlayScore(name, text); });
    }
    for (const std::string& name : sound::Ambiences())
        workshop.Add(bundle / (name + ".ogg"), name,
                     [name] { return EncodeStereo(sound::MakeAmbience(name), AmbienceQuality); });
    for (const sound::Effect& effect : sound::AllEffects())
        workshop.Add(shipped / "sounds" / (effect.Name + ".ogg"), effect.Name, [effect] {
            const sound::Samples samples = MakeEffect(effect);
            return sound::EncodeOgg({&samples}, EffectQuality);
        });
    workshop.Run();
    // This has to wait for the first Run, because the finished file is read right here. Copying it
    // gives both places the same bytes without performing the score twice. Each name in
    // AlsoInBundle therefore needs a score.
    for (const std::string& name : AlsoInBundle) {
        const std::filesystem::path played = bundle / (name + ".ogg");
        workshop.Add(shipped / "music" / (name + ".ogg"), art::ReadWhole(played),
                     [played] { return art::ReadWhole(played); });
    }
    workshop.Run();
    // Comes last, when both rounds have added their files.
    workshop.SweepOld();
}

}  // namespace

int main(int count, char** arguments) {
    // The count includes the program's own name, so 3 means two folders.
    if (count != 3) {
        std::cerr << "usage: make_sounds <folder of the scores> <folder to write to>\n";
        return 2;
    }
    try {
        Make(arguments[1], arguments[2]);
    } catch (const std::exception& error) {
        std::cerr << "make_sounds: " << error.what() << "\n";
        return 1;
    }
}
