#include "tests/support/game/pilot/PilotEyes.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shown.h"
#include "presentation/audience/AudienceManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/PlayerCameraManager.h"
#include "robot/character/PlayerCameraMover.h"
#include "story/space/ShipCamera.h"
#include "tests/support/game/pilot/PilotClock.h"
#include "ui/GameUIRoot.h"
#include "ui/hud/ChapterLoadingScreen.h"

namespace tarnwick
{

namespace
{
constexpr float tooNear = 1, neck = 4, closeBy = 5;
/// A ship is that much larger than a robot, and its camera that much farther away.
constexpr float shipSize = 7;
/// The number of rays through the picture.
constexpr int columns = 8, rows = 6;
/// All times are counted in sixtieths of a second, whatever the frame rate.
constexpr int framesASecond = 60;
constexpr size_t worstPlaces = 12;
/// A camera that is farther away in the next frame has jumped. If it jumps back within so many frames, it is a fault.
constexpr float leap = 1.5f;
constexpr int framesOfFlash = 20;
/// Leaps of a robot's camera count one by one, and those of more than `longLeap` also separately.
constexpr float longLeap = 3;
constexpr size_t longestLeaps = 6;
/// Part of the way that it must jump back. With less, it has not come back, for example if its robot fell behind a
/// pillar.
constexpr float leastWayBack = 0.33f;
/// Limits: shares of the time spent steering, and the longest uninterrupted fault. Flights of less than three minutes
/// may have as many faults as one of three minutes.
constexpr double mostLeaps = 25; // in ten minutes; a shorter flight may have as many
constexpr double mostLost = 0.005, mostFaulty = 0.01;
constexpr int longestStretch = framesASecond / 2, shortestFlight = 180 * framesASecond;
constexpr const char* names[] = {"hidden", "inside an object", "outside the picture", "too close",
                                 "blocked by nearby objects"};

/// What the last frame counts for. A hiccup is no longer than a tenth of a second.
int passed() { return std::clamp(RoundToInt(SixtiethsOfFrame()), 1, 6); }

std::string seconds(int frames) { return ToText(std::round(static_cast<double>(frames) * 10 / framesASecond) / 10); }

std::string percent(int part, int whole)
{
    return ToText(std::round(static_cast<double>(part) * 10000 / std::max(whole, 1)) / 100) + " %";
}

/// What the player should see of their own body. At least one of its `Parts` must be visible.
struct Body
{
    Vector3 Head, Chest;
    std::vector<Vector3> Parts;
    float Size = 1;
};

std::optional<Body> bodyOf(const Character& player)
{
    const auto* robot = dynamic_cast<const FirstPersonMover*>(&player);
    if (!robot)
    {
        const Matrix& ship = player.Self().Drawn();
        const float wing = 7, bow = 20;
        return Body{ship.Origin,
                    ship.Origin,
                    {ship.Origin, ship.Point({wing, 0, 0}), ship.Point({-wing, 0, 0}), ship.Point({0, 0, bow}),
                     ship.Point({0, 0, -bow})},
                    shipSize};
    }
    const Object* headPart = robot->GetHeadTransform();
    if (!headPart)
        return {};
    const Vector3 head = headPart->Drawn().Origin, chest = robot->GetCenterOfChestPosition(), up = Vector3::Up(),
                  right = robot->Right() * 0.8f;
    return Body{head,
                chest,
                {head + up * 0.3f, chest, chest - up * 1.2f, chest + up * 0.4f + right, chest + up * 0.4f - right}};
}

/// The camera that is drawn last, over the pictures of all others.
const Camera* topCamera()
{
    const Camera* top = nullptr;
    for (const Camera* camera : Shown::Here().Cameras)
        if (!camera->Target && camera->Behind != Camera::Backdrop::None && (!top || camera->Order >= top->Order))
            top = camera;
    return top;
}

/// The members of the audience that are drawn near a point, as balls. They are not objects, so DrawnThings does not
/// know them.
class Spectators
{
public:
    Spectators(const Vector3& eye, float reach)
    {
        if (const AudienceManager* audience = AudienceManager::Instance())
            for (const AudienceBotMatrixList& list : audience->MatrixLists())
                if (const auto isNear = [&](const Matrix& seat) { return Distance(seat.Origin, eye) < reach; };
                    std::ranges::any_of(list.StartMatricies(), isNear))
                    for (const Matrix& place : audience->GetDrawnMatricies(list))
                        if (isNear(place))
                        {
                            const Bounds box = list.MeshToDraw->Box().Transformed(place);
                            _balls.emplace_back(box.Centre(), box.Size().Length() / 4);
                        }
    }
    bool Hide(const Vector3& point, const Vector3& eye) const
    {
        const Vector3 way = point - eye;
        return std::ranges::any_of(_balls,
                                   [&](const std::pair<Vector3, float>& ball)
                                   {
                                       const float share = Clamp01(Dot(ball.first - eye, way) / Dot(way, way));
                                       return Distance(eye + way * share, ball.first) < ball.second;
                                   });
    }

private:
    std::vector<std::pair<Vector3, float>> _balls;
};
} // namespace

void PilotEyes::Stretch::Count(bool isFaulty, const std::string& where)
{
    Frames = isFaulty ? Frames + passed() : 0;
    if (Frames > Longest)
        Longest = Frames, Where = where;
}

void PilotEyes::Motion::Count(const Vector3& place, const Vector3& offset, const std::string& where)
{
    Seconds += Time().UnscaledDelta;
    const std::optional<Vector3> lastPlace = std::exchange(Place, place), lastOffset = std::exchange(Offset, offset);
    if (!lastPlace || !lastOffset)
        return;
    const Vector3 step = place - *lastPlace;
    if (const std::optional<Vector3> last = std::exchange(Step, step))
        Roughness += Distance(step, *last);
    // Nobody notices a camera that stays where it is while its robot turns.
    const float way = std::min(step.Length(), Distance(offset, *lastOffset));
    if (way < leap)
        return;
    ++Leaps, LongLeaps += way > longLeap;
    Longest.emplace_back(way, where + Format(", second {0}", static_cast<int>(Time().UnscaledNow)));
    std::ranges::stable_sort(Longest, std::greater(), &std::pair<float, std::string>::first);
    Longest.resize(std::min(Longest.size(), longestLeaps));
}

void PilotEyes::Follow(const Character* player, const std::string& level)
{
    const Camera* camera = Camera::Main();
    const GameUIRoot* panels = GameUIRoot::Instance();
    if (!camera || (panels && panels->ChapterLoadingScreen && panels->ChapterLoadingScreen->Self().IsActive()))
        return void(_lastView = {});
    const Object* parent = camera->Self().Parent();
    const View before =
        std::exchange(_lastView, {camera, parent, player, camera->Self().Drawn().Origin, camera->Self().LocalPosition(),
                                  player ? player->Self().Drawn().Origin : Vector3()});
    if (!before.Through)
        return;
    // A camera that comes back to its robot at the end of a frame finds its place before the next one is drawn.
    const bool isSameShot = camera == before.Through && parent == before.Parent;
    _lastView.IsNewShot = !isSameShot;
    if (before.IsNewShot && isSameShot)
        return;
    // A camera does not jump if it only goes along with its robot, or turns with it.
    Vector3 way = _lastView.Eye - before.Eye;
    const auto subtract = [&](const Vector3& rest)
    {
        if (rest.Length() < way.Length())
            way = rest;
    };
    if (player && player == before.Player)
        subtract(_lastView.Eye - _lastView.Body - (before.Eye - before.Body));
    if (parent && isSameShot)
        subtract(parent->Drawn().Direction(_lastView.InParent - before.InParent));
    // When a ship is hit or lost, its camera shakes, and is so far away that this looks like a robot's.
    if (way.Length() < leap * static_cast<float>(passed()) * (camera->FindAbove<ShipCamera>() ? shipSize : 1))
        return;
    const int64_t frame = std::llround(Time().UnscaledNow * framesASecond);
    // Seen from its robot, which may turn round between two jumps.
    const Matrix axes = parent ? parent->Drawn() : Matrix();
    const Vector3 seen(Dot(axes.X, way), Dot(axes.Y, way), Dot(axes.Z, way));
    const Jump last = std::exchange(_lastJump, {frame, way, seen, parent});
    const float likeness =
        parent == last.Parent ? Dot(last.Seen.Unit(), seen.Unit()) : Dot(last.Way.Unit(), way.Unit());
    const float shorter = std::min(way.Length(), last.Way.Length()), longer = std::max(way.Length(), last.Way.Length());
    if (last.Frame == 0 || frame - last.Frame > framesOfFlash || likeness > -0.5f || shorter < longer * leastWayBack)
        return;
    const auto metres = [](const Vector3& jump) { return ToText(std::round(jump.Length() * 10) / 10); };
    _jumps.push_back(Format("The camera jumps {0} m to and {1} m fro within {2} frames, in second {3}, in {4} at {5}.",
                            metres(last.Way), metres(way), static_cast<int>(frame - last.Frame),
                            static_cast<int>(Time().UnscaledNow), level, camera->Self().Path()));
}

void PilotEyes::Blink()
{
    _lostFor.Frames = _faultyFor.Frames = 0;
    _motion.Forget();
}

void PilotEyes::Look(const Character& player, const std::string& level)
{
    const Camera* camera = PlayerCameraManager::Instance()->GetMainCamera();
    const PlayerCameraMover* mover = player.GetCameraMover();
    const std::optional<Body> body = bodyOf(player);
    // In cutscenes the camera is elsewhere.
    if (!camera || !body || Time().Scale == 0 || camera != player.GetPlayerCamera() ||
        (mover ? !mover->IsEnabled() : !camera->Self().IsBelow(player.Self())))
        return Blink();
    const auto& [head, chest, parts, size] = *body;
    const Vector3 eye = camera->Self().Drawn().Origin;
    const float nearby = closeBy * size;
    Bounds around = Bounds::Around(eye, Vector3::One() * (3 * nearby));
    for (const Vector3& part : parts)
        around.Add(part);
    _drawn.Gather(around, camera->Layers, &player.Self());
    const Spectators spectators(eye, 3 * nearby);
    const auto isHidden = [&](const Vector3& point)
    { return _drawn.IsHidden(point, eye) || spectators.Hide(point, eye); };

    bool is[Faults] = {};
    is[Hidden] = std::ranges::all_of(parts, isHidden);
    is[InsideSomething] = std::min(Distance(eye, head), Distance(eye, chest)) < tooNear * size || _drawn.IsInside(eye);
    // With a bow, players must see what they aim at, even if there is no room behind their robot.
    const auto* robot = dynamic_cast<const FirstPersonMover*>(&player);
    const bool isArcher = robot && robot->HaveBowEquiped();
    const Vector3 seen = camera->ToViewport(chest);
    const bool isSeen = seen.Z > 0 && seen.X >= 0 && seen.X <= 1 && seen.Y >= 0 && seen.Y <= 1;
    is[OutOfPicture] = (!isSeen && !isArcher) || camera != topCamera();
    is[OnHisNeck] = !isArcher && Distance(eye, head) < neck * size;
    int filled = 0;
    for (int i = 0; i < columns * rows; ++i)
    {
        const Vector3 there = camera->ViewportToWorld({(static_cast<float>(i % columns) + 0.5f) / columns,
                                                       (static_cast<float>(i / columns) + 0.5f) / rows, nearby});
        filled += isHidden(eye + (there - eye).Unit() * nearby);
    }
    is[Filled] = filled * 2 >= columns * rows;

    const Vector3 at = player.Position();
    const std::string where =
        Format("{0} at ({1}, {2}, {3})", level, RoundToInt(at.X), RoundToInt(at.Y), RoundToInt(at.Z));
    if (mover)
        _motion.Count(camera->Self().LocalPosition(), eye - head, where);
    const bool isLost = is[Hidden] || is[InsideSomething] || is[OutOfPicture],
               isFaulty = isLost || is[OnHisNeck] || is[Filled];
    const int frames = passed();
    _frames += frames, _lost += frames * isLost, _faulty += frames * isFaulty;
    for (int i = 0; i < Faults; ++i)
        _counts[i] += frames * is[i];
    _lostFor.Count(isLost, where), _faultyFor.Count(isFaulty, where);
    if (!isFaulty)
        return;
    constexpr float cell = 8;
    Place& place = _places[Format("{0} {1} {2} {3}", level, RoundToInt(at.X / cell), RoundToInt(at.Y / cell),
                                  RoundToInt(at.Z / cell))];
    if (std::exchange(place.Frames, place.Frames + frames) == 0)
        place.First = where + Format(", second {0}", static_cast<int>(Time().UnscaledNow));
    for (int i = 0; i < Faults; ++i)
        place.Each[i] += frames * is[i];
    if (const MeshRenderer* culprit = _drawn.First(eye, chest, true).Who; culprit && isLost)
        ++place.Culprits[culprit->Self().Path()];
}

std::vector<std::string> PilotEyes::Report() const
{
    std::vector<std::string> lines{
        Format("The pilot steered for {0} s. Its robot was out of sight for {1} of that time, at most {2} s without a "
               "break ({3}). The camera was at fault for {4}, at most {5} s without a break ({6}).",
               seconds(_frames), percent(_lost, _frames), seconds(_lostFor.Longest), _lostFor.Where,
               percent(_faulty, _frames), seconds(_faultyFor.Longest), _faultyFor.Where)};
    std::string each;
    for (int i = 0; i < Faults; ++i)
        each += Format("{0}{1} {2}", i > 0 ? ", " : "", names[i], percent(_counts[i], _frames));
    lines.push_back(each);
    if (_motion.Seconds > 0)
        lines.push_back(
            Format("The camera leaped {0} times by more than {1} m within a frame, {2} of them by more than "
                   "{3} m. Its roughness was {4} m a minute.",
                   _motion.Leaps, leap, _motion.LongLeaps, longLeap,
                   std::round(_motion.Roughness * 600 / _motion.Seconds) / 10));
    for (const auto& [way, where] : _motion.Longest)
        lines.push_back(Format("a leap of {0} m: {1}", std::round(way * 10) / 10, where));
    std::vector<const Place*> worst;
    for (const auto& [key, place] : _places)
        worst.push_back(&place);
    std::ranges::sort(worst, std::greater(), &Place::Frames);
    for (const Place* place : std::span(worst).first(std::min(worst.size(), worstPlaces)))
    {
        std::string line = Format("{0} s: {1}:", seconds(place->Frames), place->First);
        for (int i = 0; i < Faults; ++i)
            if (place->Each[i] > 0)
                line += Format(" {0} {1} s", names[i], seconds(place->Each[i]));
        if (!place->Culprits.empty())
            line += ", behind " +
                    std::ranges::max_element(place->Culprits, {}, &std::pair<const std::string, int>::second)->first;
        lines.push_back(line);
    }
    return lines;
}

std::vector<std::string> PilotEyes::Complaints() const
{
    std::vector<std::string> complaints = _jumps;
    const double frames = std::max(_frames, shortestFlight);
    if (_lost > mostLost * frames || _faulty > mostFaulty * frames)
        complaints.push_back("The camera is at fault too often.");
    if (_motion.Leaps > mostLeaps * std::max(1.0, _motion.Seconds / 600))
        complaints.push_back(Format("The camera leaps too often: {0} times.", _motion.Leaps));
    if (_faultyFor.Longest > longestStretch)
        complaints.push_back(
            Format("The camera is at fault for {0} s at {1}.", seconds(_faultyFor.Longest), _faultyFor.Where));
    return complaints;
}

} // namespace tarnwick
