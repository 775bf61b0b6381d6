/*
 * Gives out a list of functions that each build a figure when called; nothing is built while the
 * list is made. Brisk wraps each maker, so that once its figure is built, Hasten resamples the
 * running and striking clips to fewer poses. Portraits that show a striking clip then have their
 * moment moved to match.
 */
#include "figures/units/Figure.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

// How much faster runs and attacks play than they were animated: battles wait for them.
constexpr float StepHaste = 1.9f, BlowHaste = 1.4f;

Placement Between(const Placement& from, const Placement& to, float part) {
    return {glm::mix(from.At, to.At, part), glm::slerp(from.Turn, to.Turn, part),
            glm::mix(from.Size, to.Size, part)};
}

// The same moves in less time, with as many poses a second.
void Hasten(Clip& clip, float haste) {
    const std::vector<Pose> slow = std::exchange(clip.Poses, {});
    // Needs at least two poses. With 31 poses and a haste of 1.4, 30 intervals become 21 frames,
    // each advancing 1.43 old poses. Using that step rather than haste makes the last frame land
    // on the last pose.
    const size_t last = slow.size() - 1, frames = size_t(std::lround(float(last) / haste));
    const float step = float(last) / float(frames);
    for (size_t frame = 0; frame <= frames; ++frame) {
        // Float rounding could otherwise carry the last frame past the end.
        const float at = std::min(float(frame) * step, float(last));
        const size_t before = size_t(at), after = std::min(before + 1, last);
        Pose& pose = clip.Poses.emplace_back();
        for (size_t part = 0; part < slow[before].size(); ++part)
            pose.push_back(Between(slow[before][part], slow[after][part], at - float(before)));
    }
    // Strike is a time, so it shrinks; Stride is a speed, so it grows.
    clip.Strike /= step;
    clip.Stride *= step;
}

std::function<Figure()> Brisk(Figure (*make)()) {
    return [make] {
        Figure figure = make();
        for (Clip& clip : figure.Solid.Clips)
            if (clip.Stride > 0 || clip.Strike > 0) Hasten(clip, clip.Stride > 0 ? StepHaste : BlowHaste);
        // Hasten leaves Strike above 0, so attacks can still be told by it here. A Time of 0.45
        // becomes 0.32.
        for (Portrait* portrait : {&figure.Face, &figure.Bust})
            if (const Clip* clip = figure.Solid.FindClip(portrait->Clip); clip && clip->Strike > 0)
                portrait->Time /= BlowHaste;
        return figure;
    };
}

}  // namespace

std::vector<std::function<Figure()>> AllFigures() {
    std::vector<std::function<Figure()>> all;
    for (Figure (*make)() :
         {MakeFighter,     MakeArcher,     MakeMage,     MakePriest,     MakeRogue,     MakeGoblin,
          MakeOgre,        MakeWraith,     MakeWolf,     MakeBandit,     MakeSkeleton,  MakeSlinger,
          MakeWitch,       MakeChest,      MakeBanner,   MakeStranger,   MakeSnipe,     MakeTallow,
          MakeSexton,      MakeBrannoc,    MakeMarl,     MakeOrla,       MakeFerryman,  MakeCopyist,
          MakeFighterCopy, MakeArcherCopy, MakeMageCopy, MakePriestCopy, MakeRogueCopy, MakeSlime,
          MakeSpider,      MakeMimic,      MakeArm,      MakeTreant,     MakeLord,      MakeChampion,
          MakeMapmaker,    MakeThresher})
        all.push_back(Brisk(make));
    return all;
}
