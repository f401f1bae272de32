#include "engine/physics/CharacterCapsule.h"
#include "engine/physics/Space.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
/// A single movement of a capsule. The capsule keeps its full radius away from obstacles, but it only notices obstacles
/// that would otherwise penetrate it by more than the skin width. Therefore, it never gets caught on the ground that it
/// stands on or the wall that it slides along, no matter how many pieces they consist of.
class Movement
{
public:
    struct Found
    {
        Proxy* Who;
        Shape::Touch At;
    };

    Movement(const CharacterCapsule& capsule, const Core& core, float radius, std::span<Proxy* const> obstacles)
        : _obstacles(obstacles), _core(core), _radius(radius), _skin(std::min(capsule.SkinWidth, radius / 2)),
          _step(capsule.StepHeight), _walkable(std::cos(capsule.SteepestSlope * DegreesToRadians) - 0.001f),
          _rim(std::clamp(0.9f * (radius - capsule.StepHeight) / radius, 0.05f, 0.6f))
    {
    }

    void Run(const Vector3& displacement)
    {
        pushOut();
        float start = Way.Y;
        if (displacement.Y > 0)
            fly(displacement);
        else
        {
            walk(displacement.Flat());
            // If there is nothing to stand on, the height gained by walking is undone.
            fall(std::max(0.0f, Way.Y - start) - displacement.Y);
        }
    }

    Vector3 Way;
    std::vector<Found> Touches;
    CharacterCapsule::Touched Sides;

private:
    /// Moves the capsule out of anything that has moved into it or was created there. If there is not enough room, the
    /// ground wins in the last round: nothing pushes the capsule through a floor.
    void pushOut()
    {
        constexpr int lastRound = 4;
        for (int round = 0; round <= lastRound; ++round)
        {
            bool moved = false;
            for (Proxy* obstacle : _obstacles)
            {
                Shape::Touch touch;
                if (!obstacle->Form->Gap(obstacle->Pose, _core + Way, _radius - tolerance, touch) ||
                    (round == lastRound && touch.Normal.Y < _walkable))
                    continue;
                const float depth = _radius - touch.Distance;
                // Whatever comes down on a large capsule could push its middle below a thin floor, which would then
                // push it out on the other side. On a floor, it only pushes the capsule aside.
                Found floor;
                const float free = touch.Normal.Y < 0 ? advance(touch.Normal, depth, floor) : depth;
                Way += touch.Normal * free + touch.Normal.Flat() * (depth - free);
                note(obstacle, touch);
                moved = true;
            }
            if (!moved)
                return;
        }
    }

    /// Returns how far the capsule can move, and finds what stops it.
    float advance(const Vector3& direction, float length, Found& found) const
    {
        found.Who = nullptr;
        for (Proxy* obstacle : _obstacles)
        {
            Shape::Touch touch;
            if (!obstacle->Form->MeetsSweep(obstacle->Pose, _core + Way, _radius - _skin, direction,
                                            length + _skin * 10, Shape::Start::Approaching, touch))
                continue;
            float allowed = touch.Distance - _skin / std::max(0.1f, -Dot(direction, touch.Normal));
            if (allowed < length)
            {
                length = std::max(0.0f, allowed);
                found = {obstacle, touch};
            }
        }
        return length;
    }

    /// Walks along the ground: over slopes and steps at full speed, and along walls.
    void walk(const Vector3& flat)
    {
        Vector3 left = flat, ground;
        Vector3 slope; // the ground, until the capsule has climbed a step and is above it
        std::vector<Vector3> walls;
        for (int i = 0; i < 6; ++i)
        {
            Vector3 way = along(left, walls);
            if (way.SquaredLength() < 1e-10f)
                return;
            if (ground.Y > 0)
                way.Y = std::max(0.0f, -Dot(way, ground) / ground.Y);
            const Found found = go(way, left);
            if (!found.Who)
                return;
            const Vector3& normal = found.At.Normal;
            if (normal.Y >= _walkable)
                ground = slope = normal;
            else if (climb(found))
                slope = {};
            else
            {
                // Where a ceiling leaves no room farther up a slope, it acts as a wall across the slope.
                const float overhang = slope.Y > 0 ? std::min(0.0f, normal.Y) / slope.Y : 0;
                walls.push_back((normal - slope * overhang).Flat().Unit());
                ground = slope = {};
                Sides.Sides = true;
            }
        }
    }

    /// Climbs the edge of a step, up to the height of the ground behind it, if there is room.
    bool climb(const Found& found)
    {
        float foot = std::min(_core.A.Y, _core.B.Y) + Way.Y - _radius;
        Vector3 behind = found.At.Point - found.At.Normal.Flat().Unit() * 0.05f;
        behind.Y = foot + _step + 0.02f;
        float height = 0;
        for (Proxy* obstacle : _obstacles)
        {
            Shape::Touch top;
            if (!obstacle->Form->MeetsRay(obstacle->Pose, {behind, -Vector3::Up()}, _step, top))
                continue;
            if (top.Normal.Y < _walkable)
                return false;
            height = std::max(height, _step + 0.02f - top.Distance);
        }
        if (height <= 0.001f)
            return false;
        Found ceiling;
        if (advance(Vector3::Up(), height, ceiling) < height)
            return false;
        Way.Y += height;
        return true;
    }

    /// Moves straight down. The capsule comes to rest on walkable ground and slides off anything steeper.
    void fall(float length)
    {
        Vector3 direction = -Vector3::Up();
        std::vector<Vector3> planes;
        for (int i = 0; i < 4; ++i)
        {
            Found found;
            float done = advance(direction, length + tolerance * 2, found);
            if (!found.Who)
            {
                Way += direction * length;
                return;
            }
            Way += direction * std::min(done, length);
            length -= done;
            note(found.Who, found.At);
            if (carries(found))
            {
                Sides.Below = true;
                return;
            }
            if (length <= 0)
                return;
            planes.push_back(found.At.Normal);
            Vector3 next = along(-Vector3::Up() * length, planes);
            length = next.Length();
            if (length < 1e-5f || next.Y > -1e-5f) // wedged in
            {
                Sides.Below = true;
                return;
            }
            direction = next / length;
        }
    }

    void fly(const Vector3& displacement)
    {
        Vector3 left = displacement;
        std::vector<Vector3> planes;
        for (int i = 0; i < 6; ++i)
        {
            Vector3 way = along(left, planes);
            if (way.Length() < 1e-5f)
                return;
            const Found found = go(way, left);
            if (!found.Who)
                return;
            planes.push_back(found.At.Normal);
        }
    }

    /// Moves until something is in the way, and subtracts the completed share from `left`.
    Found go(const Vector3& way, Vector3& left)
    {
        const float length = way.Length();
        Found found;
        const float done = advance(way / length, length, found);
        Way += way * (done / length);
        if (found.Who)
        {
            left *= 1 - done / length;
            note(found.Who, found.At);
        }
        return found;
    }

    /// True if the surface is walkable, or if it is the edge of a walkable surface that extends far enough under the
    /// capsule.
    bool carries(const Found& found) const
    {
        const Vector3& normal = found.At.Normal;
        if (normal.Y >= _walkable)
            return true;
        if (normal.Y < _rim)
            return false;
        Vector3 behind = found.At.Point - normal.Flat().Unit() * 0.03f + Vector3::Up() * 0.05f;
        Shape::Touch top;
        return found.Who->Form->MeetsRay(found.Who->Pose, {behind, -Vector3::Up()}, 0.1f, top) &&
               top.Normal.Y >= _walkable;
    }

    /// Returns the part of a movement that remains if it must not go into any of the planes.
    static Vector3 along(const Vector3& way, std::span<const Vector3> planes)
    {
        auto free = [&](const Vector3& v) {
            return std::all_of(planes.begin(), planes.end(),
                               [&](const Vector3& plane) { return Dot(v, plane) > -1e-5f; });
        };
        if (free(way))
            return way;
        for (const Vector3& plane : planes)
            if (Vector3 slid = way - plane * Dot(way, plane); Dot(way, plane) < 0 && free(slid))
                return slid;
        for (size_t i = 0; i < planes.size(); ++i)
            for (size_t k = 0; k < i; ++k)
            {
                Vector3 crease = Cross(planes[i], planes[k]).Unit();
                if (Vector3 slid = crease * Dot(way, crease); slid != Vector3() && free(slid))
                    return slid;
            }
        return {};
    }

    void note(Proxy* who, const Shape::Touch& touch)
    {
        if (touch.Normal.Y < -0.7f)
            Sides.Above = true;
        else if (touch.Normal.Y >= _walkable)
            Sides.Below = true;
        else if (std::abs(touch.Normal.Y) < _rim)
            Sides.Sides = true;
        for (const Found& known : Touches)
            if (known.Who == who && Dot(known.At.Normal, touch.Normal) > 0.95f)
                return;
        Touches.push_back({who, touch});
    }

    static constexpr float tolerance = 0.0005f;
    std::span<Proxy* const> _obstacles;
    Core _core;
    float _radius, _skin, _step, _walkable, _rim;
};
} // namespace

void CharacterCapsule::Describe(TypeOf<CharacterCapsule>& type)
{
    type.Base<Collider>();
    type.Field("Centre", &CharacterCapsule::_centre);
    type.Field("Radius", &CharacterCapsule::_radius).AtLeast(0.01);
    type.Field("Height", &CharacterCapsule::_height).AtLeast(0);
    type.Field("StepHeight", &CharacterCapsule::StepHeight).AtLeast(0);
    type.Field("SteepestSlope", &CharacterCapsule::SteepestSlope).Range(0, 90);
    type.Field("SkinWidth", &CharacterCapsule::SkinWidth).AtLeast(0.001);
    type.Field("StoppedBy", &CharacterCapsule::StoppedBy);
}

CharacterCapsule::Touched CharacterCapsule::Move(const Vector3& displacement)
{
    if (!_proxy || !displacement.IsFinite())
        return {};
    Matrix pose;
    Vector3 scale = Space::TakeScale(Self(), pose);
    const std::shared_ptr<Shape>& shape = shapeAt(scale);
    Core core{pose.Point(shape->Line().A), pose.Point(shape->Line().B)};
    Bounds reach = shape->BoxAt(pose);
    reach.Grow(displacement.Length() + SkinWidth * 10); // walls and slopes may turn the movement in any direction
    reach.Max.Y += StepHeight;
    std::vector<Proxy*> obstacles;
    _space->Obstacles(*this, StoppedBy & App::Current().Layers.Meeting(Self().Layer()), reach, obstacles);
    Movement movement(*this, core, shape->Radius(), obstacles);
    movement.Run(displacement);
    if (movement.Way != Vector3())
        Self().SetPosition(Position() + movement.Way);

    // Listeners may change anything, so the world is not queried from here on.
    struct Told
    {
        Ref<Collider> Other;
        Vector3 Point, Normal;
    };
    std::vector<Told> told;
    std::vector<Component*> listeners;
    if (!movement.Touches.empty())
        for (Component* component : Self().Components())
            if (component->As<HearsCapsule>())
                listeners.push_back(component);
    if (!listeners.empty())
        for (const Movement::Found& touch : movement.Touches)
            told.push_back({*touch.Who->Who, touch.At.Point, touch.At.Normal});
    World& world = App::Current().World;
    for (const Told& touch : told)
        for (Component* listener : listeners)
            if (touch.Other && listener->IsAlive() && listener->IsActiveAndEnabled())
                world.Guard(*listener, "OnCapsuleTouch",
                            [&] {
                                listener->As<HearsCapsule>()->OnCapsuleTouch(
                                    {*touch.Other, touch.Point, touch.Normal, displacement.Unit()});
                            });
    return movement.Sides;
}

void CharacterCapsule::SetCentre(const Vector3& centre)
{
    _centre = centre;
    ShapeChanged();
}

void CharacterCapsule::SetRadius(float radius)
{
    _radius = radius;
    ShapeChanged();
}

void CharacterCapsule::SetHeight(float height)
{
    _height = height;
    ShapeChanged();
}

std::shared_ptr<Shape> CharacterCapsule::MakeShape(const Vector3& scale) const
{
    float radius = _radius * std::max(std::abs(scale.X), std::abs(scale.Z));
    Vector3 half(0, std::max(0.0f, _height * std::abs(scale.Y) / 2 - radius), 0);
    Vector3 centre = Scale(_centre, scale);
    return Shape::Round({centre - half, centre + half}, radius);
}

} // namespace tarnwick
