#include "battle/scene/camera/LevelCamera.h"
#include "engine/core/Screen.h"
#include "engine/scene/Camera.h"
#include "foundation/scene/UtilScene.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <compare>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>
#include <limits>
#include <optional>
#include <utility>

// Finds a place from which the camera sees the units that matter, beside what covers the screen.

namespace {

constexpr float FarthestFrame = 14;  // units to either side in which the camera looks for a better place
constexpr float Nearer = 0.5F, NearBy = 1, FineStep = 0.25F;  // units: the steps of the last search
constexpr float StepBack = 5;     // how far the camera steps back at a time to show more
constexpr float MostBack = 10;    // units; the camera steps back farther only if a unit would stay hidden
constexpr float LastSteps = 4;    // the most such steps
constexpr float WorthNearer = 5;  // units; the camera does not come nearer for less
// Units. While some figures are hidden, the camera moves only if that shows more of them, or brings it at
// least this much nearer to the hidden ones.
constexpr float WorthAWay = 3;
// Margins around figures, as parts of the screen's height. The camera leaves a little more room than it
// needs, so that it does not have to move again soon.
constexpr float NeededMargin = 0.01F, NewMargin = 0.015F;
// The middle of all figures may lie so many units beside the middle of the free part of the screen. For each
// further unit, the camera would rather stand `WeightOfLean` units farther back.
constexpr glm::vec3 MayLean{2, 0, 3};
constexpr float WeightOfLean = 4;
constexpr glm::vec2 MiddleOfFree{0.5F, 0.57F};  // parts of the screen: the hand covers its lower part
// Units. A point on the ground leaves room for any figure with the numbers over its head.
constexpr float HalfOfFigure = 0.85F, HeightOfFigure = 3.1F, LeastHeight = 1;

glm::vec3 OnGround(glm::vec3 point) { return {point.x, 0, point.z}; }

// How badly a figure is seen. Part: a part of it or its numbers are hidden. The last two: its middle is.
enum Loss { None, Part, BesideScreen, Covered };

// A unit on a point of the board, as the camera sees it from where it stands now.
struct Figure {
    glm::vec3 Place{0};
    std::array<glm::vec4, 4> Corners{};
};

// Tells how figures would be seen from other places.
class Onlooker {
  public:
    Onlooker(const engine::Camera& camera, const std::vector<engine::Rect>& covered)
        : _covered(covered), _screen(engine::Screen::Size()) {
        const engine::CameraView view = camera.View();
        _look = view.Projection() * view.FromWorld();
    }
    std::vector<Figure> See(const std::vector<glm::vec3>& points) const {
        std::vector<Figure> figures;
        for (const glm::vec3& point : points) {
            const float height = point.y < LeastHeight ? HeightOfFigure : point.y;
            Figure figure{OnGround(point)};
            size_t corner = 0;
            for (const float side : {-HalfOfFigure, HalfOfFigure})
                for (const float up : {0.F, height})
                    figure.Corners[corner++] = _look * glm::vec4(figure.Place + glm::vec3(side, up, 0), 1);
            figures.push_back(figure);
        }
        return figures;
    }
    void Move(glm::vec3 way) { _way = _look * glm::vec4(way, 0); }  // from where the camera stands now
    Loss LossOf(const Figure& figure, float margin) const {
        const auto place = PlaceOf(figure);
        if (!place) return BesideScreen;
        const engine::Rect room{place->Min - margin * _screen.y, place->Size + 2 * margin * _screen.y};
        const bool isOnScreen = glm::all(glm::greaterThanEqual(room.Min, glm::vec2(0))) &&
                                glm::all(glm::lessThanEqual(room.Max(), _screen));
        if (isOnScreen && std::ranges::none_of(_covered, [&](const engine::Rect& part) {
                return glm::all(glm::lessThan(room.Min, part.Max())) &&
                       glm::all(glm::lessThan(part.Min, room.Max()));
            }))
            return None;
        const glm::vec2 middle = place->Center();
        if (!engine::Rect{{0, 0}, _screen}.Contains(middle)) return BesideScreen;
        const auto hides = [&](const engine::Rect& part) { return part.Contains(middle); };
        return std::ranges::any_of(_covered, hides) ? Covered : Part;
    }

  private:
    std::optional<engine::Rect> PlaceOf(const Figure& figure) const {
        glm::vec2 low(std::numeric_limits<float>::max()), high(-low);
        for (const glm::vec4& corner : figure.Corners) {
            const glm::vec4 seen = corner - _way;
            if (seen.w <= 0) return {};
            const glm::vec2 pixel = (glm::vec2(seen) / seen.w * 0.5F + 0.5F) * _screen;
            low = glm::min(low, pixel);
            high = glm::max(high, pixel);
        }
        return engine::Rect{low, high - low};
    }

    const std::vector<engine::Rect>& _covered;
    glm::vec2 _screen;
    glm::mat4 _look{1};
    glm::vec4 _way{0};
};

// What can be said against a place of the camera; compared member by member, the first counting most.
struct Fault {
    int Hidden = 0, Rest = 0;
    // Away: distance to the hidden points; Far: how far the camera stands back, and for a new view also how
    // far the figures lie aside; Way: how far the camera moves.
    float Away = 0, Far = 0, Way = 0;
    auto operator<=>(const Fault&) const = default;
};

}  // namespace

glm::vec3 LevelCamera::WayOf(glm::vec3 position, float back) const {
    const float zoom = _baseZoomPos.z - ZoomCamPoint->Transform().LocalPosition().z;
    return position - Host().Transform().Position() - GameCam->Host().Transform().Forward() * (back - zoom);
}

bool LevelCamera::Frames(const std::vector<glm::vec3>& points,
                         const std::vector<engine::Rect>& covered) const {
    if (!GameCam || !ZoomCamPoint) return false;
    Onlooker onlooker(*GameCam, covered);
    onlooker.Move(WayOf(TargetPosition, _targetBack));
    return std::ranges::all_of(onlooker.See(points), [&](const Figure& figure) {
        return onlooker.LossOf(figure, NeededMargin) == None;
    });
}

void LevelCamera::MoveToFrame(const std::vector<glm::vec3>& points, const std::vector<engine::Rect>& covered,
                              const std::vector<glm::vec3>& rest, bool isNew, Callback done,
                              float speedFactor) {
    const bool waits = static_cast<bool>(done);
    if (waits) _moveCallback = std::move(done);
    if (const auto frame = BetterFrame(points, covered, rest, isNew)) {
        _targetBack = frame->Back;
        MoveToPosition(frame->Place, speedFactor, std::exchange(_moveCallback, nullptr), true);
    } else if (waits && (!IsWorking() || engine::IsSame(TargetPosition, Host().Transform().Position()))) {
        std::exchange(_moveCallback, nullptr)();
    }
}

std::optional<LevelCamera::Frame> LevelCamera::BetterFrame(const std::vector<glm::vec3>& points,
                                                           const std::vector<engine::Rect>& covered,
                                                           const std::vector<glm::vec3>& rest,
                                                           bool isNew) const {
    if (!GameCam || !ZoomCamPoint || points.empty()) return {};
    const glm::vec3 here = Host().Transform().Position();
    const auto seenAt = [&](glm::vec2 part) {  // from the camera's object to the ground that it sees there
        return Util::CamScreenPointToGroundPoint(*GameCam, engine::Screen::Size() * part) - here;
    };
    Onlooker onlooker(*GameCam, covered);
    const std::vector<Figure> wanted = onlooker.See(points), others = onlooker.See(rest);
    glm::vec3 low = wanted.front().Place, high = low;
    for (const auto* figures : {&wanted, &others})
        for (const Figure& figure : *figures)
            low = glm::min(low, figure.Place), high = glm::max(high, figure.Place);
    const glm::vec3 ahead = seenAt(glm::vec2(0.5F));
    const glm::vec3 middle = (low + high) * 0.5F - seenAt(MiddleOfFree);  // shows all figures in the middle

    int mostHidden = std::numeric_limits<int>::max();  // the best view so far hides no more
    const auto judge = [&](glm::vec3 position, float back, float margin) {
        const glm::vec3 off = glm::max(glm::abs(middle - position) - MayLean, glm::vec3(0));
        const float lean = isNew ? off.x + off.z : 0;
        Fault fault{.Far = back + lean * WeightOfLean, .Way = glm::distance(position, TargetPosition)};
        onlooker.Move(WayOf(position, back));
        int worth = 100;
        for (const Figure& figure : wanted) {
            const int its = std::exchange(worth, std::max(worth / 10, 1));
            const Loss loss = onlooker.LossOf(figure, margin);
            if (loss == None) continue;
            // The third and later figures count only among the rest, and only if their middle is hidden.
            if (isNew && its == 1) {
                fault.Rest += loss > Part ? 1 : 0;
                continue;
            }
            fault.Hidden += its;
            fault.Away += std::round(glm::distance(position + ahead, figure.Place));
        }
        if (fault.Hidden > mostHidden) return fault;  // no need to look at the others
        for (const Figure& figure : others) fault.Rest += onlooker.LossOf(figure, margin);
        return fault;
    };
    const Fault now = judge(TargetPosition, _targetBack, NeededMargin);
    if (now.Hidden == 0 && (!isNew || (now.Far == 0 && now.Rest == 0))) return {};
    if (now.Hidden == 0) mostHidden = 0;
    const auto isWorthIt = [&](const Fault& fault) {
        if (now.Hidden == 0)
            return fault.Hidden == 0 &&
                   (fault.Rest < now.Rest || (fault.Far + WorthNearer <= now.Far && fault.Rest == 0));
        return fault.Hidden < now.Hidden || fault.Away + WorthAWay <= now.Away;
    };
    const glm::vec3 first = wanted.front().Place - ahead;
    const glm::vec3 around = glm::distance(TargetPosition, first) > FarthestFrame ? first : TargetPosition;
    std::optional<Fault> least;
    Frame best{TargetPosition, _targetBack};
    // Compares places up to `reach` units to each side. Returns false if none is better than the best so far.
    const auto look = [&](float back, glm::vec3 center, float reach, float step) {
        const Frame former = best;
        for (float x = -reach; x <= reach; x += step)
            for (float z = -reach; z <= reach; z += step) {
                const glm::vec3 there = Clamped(center + glm::vec3(x, 0, z));
                const Fault fault = judge(there, back, NewMargin);
                if (!isWorthIt(fault) || (least && fault >= *least)) continue;
                least = fault;
                best = {there, back};
                mostHidden = fault.Hidden;
            }
        return best.Place != former.Place || best.Back != former.Back;
    };
    const bool stepsBack = CurrentZoomMode() == ZoomModeOption::Dynamic;
    for (float back = 0; back <= (stepsBack ? MostBack + LastSteps * StepBack : 0); back += StepBack) {
        const Fault& reached = least ? *least : now;
        const bool showsAll = reached.Hidden == 0 && reached.Rest == 0;
        // A new view should also show all other units on the board.
        if ((showsAll && reached.Far <= back) || (back > MostBack && reached.Hidden == 0 && !isNew)) break;
        look(back, around, FarthestFrame, 1);
    }
    if (!least) return {};
    // Comes as near as it can: the last step may have gone farther than needed.
    while (best.Back > 0 && look(std::max(best.Back - Nearer, 0.F), best.Place, NearBy, FineStep)) {
    }
    return best;
}
