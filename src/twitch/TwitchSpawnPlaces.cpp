#include "twitch/TwitchSpawnPlaces.h"
#include "ai/CharacterTracker.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/world/App.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

namespace
{
constexpr const char* ignoredLayer = "IgnoreDuringTwitchSpawnRaycast";
constexpr float dropHeight = 200;
constexpr int attempts = 2000, attemptsNearPlayer = 50;

constexpr bool TwitchSpawnPoint::*toggles[] = {&TwitchSpawnPoint::KickBots,        &TwitchSpawnPoint::Vozadizaras,
                                               &TwitchSpawnPoint::FleetCommanders, &TwitchSpawnPoint::FleetAnalysisBots,
                                               &TwitchSpawnPoint::Raptors,         &TwitchSpawnPoint::StationaryArchers,
                                               &TwitchSpawnPoint::MovingArchers,   &TwitchSpawnPoint::SwordBots,
                                               &TwitchSpawnPoint::HammerBots,      &TwitchSpawnPoint::SpearBots};
static_assert(std::size(toggles) == std::size(TwitchSpawnPoint::AllEnemyToggleFields));

/// The ground below the point. Empty if landing is not allowed there. If there is no ground, the point itself.
std::optional<Vector3> landing(const Vector3& from)
{
    App& app = App::Current();
    Physics& physics = app.Get<Physics>();
    const Cast down = Cast::Along(from, -Vector3::Up()).In(~app.Layers.Mask({ignoredLayer}));
    const Hit ground = physics.First(down);
    std::array<Hit, 64> hits;
    for (const Hit& hit : physics.All(Cast(down).WithTriggers(), hits))
        if ((!ground || hit.Distance <= ground.Distance) && hit.What().Find<TwitchNoSpawnArea>())
            return std::nullopt;
    return ground ? ground.Point : from;
}
} // namespace

// --- Points ---

void TwitchSpawnPoint::Describe(TypeOf<TwitchSpawnPoint>& type)
{
    type.Field("SpawnPriority", &TwitchSpawnPoint::SpawnPriority).IncludeInLevelEditor();
    type.Field("SpawnOnlyOnce", &TwitchSpawnPoint::SpawnOnlyOnce).IncludeInLevelEditor();
    for (size_t i = 0; i < std::size(toggles); ++i)
        type.Field(AllEnemyToggleFields[i], toggles[i]).IncludeInLevelEditor();
    type.Method("AllEnemyTypes", &TwitchSpawnPoint::AllEnemyTypes).IncludeInLevelEditor();
    type.Method("NoEnemyTypes", &TwitchSpawnPoint::NoEnemyTypes).IncludeInLevelEditor();
}

void TwitchSpawnPoint::OnCreated() { Self().SetLayer(App::Current().Layers.Of(ignoredLayer)); }

bool TwitchSpawnPoint::IsCompatible(EnemyCategory category) const
{
    const size_t index = static_cast<size_t>(category) - 1; // `None` becomes an index beyond the end
    return index < std::size(toggles) && this->*toggles[index];
}

TwitchSpawnPoint* TwitchSpawnPoint::Next(EnemyCategory category)
{
    std::vector<TwitchSpawnPoint*> points = App::Current().World.All<TwitchSpawnPoint>();
    std::erase_if(points, [&](const TwitchSpawnPoint* point)
                  { return !point->IsCompatible(category) || (point->SpawnOnlyOnce && point->GetNumSpawns() > 0); });
    const auto best = std::ranges::min_element(
        points, {},
        [](const TwitchSpawnPoint* point)
        { return std::pair(point->GetNumSpawns(), -static_cast<int64_t>(point->SpawnPriority)); });
    return best == points.end() ? nullptr : *best;
}

void TwitchSpawnPoint::setAll(bool value)
{
    for (const char* field : AllEnemyToggleFields)
        Find<ObjectPlacedInLevel>()->SetCustomInspectorBoolValue("TwitchSpawnPoint", field, value);
}

// --- Areas ---

void TwitchSpawnArea::OnCreated() { Self().SetLayer(App::Current().Layers.Of(ignoredLayer)); }

std::optional<Vector3> TwitchSpawnArea::RandomPlace(const Collider* fallback, float maxDistanceFromPlayer)
{
    App& app = App::Current();
    std::vector<const Collider*> areas;
    for (TwitchSpawnArea* area : app.World.All<TwitchSpawnArea>())
        if (const Collider* box = area->Find<Collider>())
            areas.push_back(box);
    if (areas.empty() && fallback)
        areas.push_back(fallback);
    if (areas.empty())
        return std::nullopt;
    const Object* player = CharacterTracker::Instance()->GetPlayerTransform();
    const Vector3 middle = player ? player->Position() : Vector3();
    const float reach = maxDistanceFromPlayer;
    for (int attempt = 0; attempt < attempts; ++attempt)
    {
        const Bounds box = app.Chance.Pick(areas)->Box();
        const Vector3 least = box.Min, most = box.Max;
        Vector3 from = app.Chance.Vector(least, most);
        if (reach > 0 && attempt < attemptsNearPlayer)
        {
            from = middle + app.Chance.Vector({-reach, 0, -reach}, {reach, 0, reach});
            from.X = std::clamp(from.X, least.X, most.X);
            from.Z = std::clamp(from.Z, least.Z, most.Z);
        }
        from.Y = dropHeight;
        if (const std::optional<Vector3> place = landing(from))
            return place;
    }
    return std::nullopt;
}

} // namespace tarnwick
