#include "robot/body/AdaptivePerformanceManager.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/ExperimentalBranchManager.h"
#include "engine/render/Camera.h"
#include "flow/GameModeManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/Character.h"
#include "robot/character/PlayerCameraManager.h"

namespace tarnwick
{

namespace
{
bool isLivingMainPlayer(const Character* robot) { return robot && robot->IsAlive() && robot->IsMainPlayer(); }
bool belongsToMainPlayer(const MechBodyPart* part) { return part && part->IsOwnedByMainPlayer(); }
} // namespace

void MinWaitBetweenChunkUpdatesForSize::Describe(TypeOf<MinWaitBetweenChunkUpdatesForSize>& type)
{
    type.Field("FrameVolume", &MinWaitBetweenChunkUpdatesForSize::FrameVolume);
    type.Field("MinWait", &MinWaitBetweenChunkUpdatesForSize::MinWait);
}

void AdaptivePerformanceManager::Describe(TypeOf<AdaptivePerformanceManager>& type)
{
    type.Field("MinWaitBetweenChunkUpdatesForSizes", &AdaptivePerformanceManager::MinWaitBetweenChunkUpdatesForSizes);
    type.Field("MinWaitForChunkUpdatesFoGarbageOnFire",
               &AdaptivePerformanceManager::MinWaitForChunkUpdatesFoGarbageOnFire);
    type.Field("AlwaysGenerateGarbageInDistanceFromCameraFocus",
               &AdaptivePerformanceManager::AlwaysGenerateGarbageInDistanceFromCameraFocus);
    type.Field("GenerateMinorGarbageInDistanceFromCameraFocus",
               &AdaptivePerformanceManager::GenerateMinorGarbageInDistanceFromCameraFocus);
}

void AdaptivePerformanceManager::OnFrame()
{
    // Always update this, since sounds far from this point are skipped. The last places of the story are a thousand
    // units from the origin.
    const PlayerCameraManager* cameras = PlayerCameraManager::Instance();
    if (const Camera* camera = cameras ? cameras->GetMainCamera() : nullptr)
        _mainCameraFocusPosition =
            camera->Position() + camera->Forward() * (AlwaysGenerateGarbageInDistanceFromCameraFocus * 0.3f);

    const ExperimentalBranchManager* branch = ExperimentalBranchManager::Instance();
    if (!branch || !branch->IsExperimentalBranch)
        return;
    _hasAlivePlayer = CharacterTracker::Instance()->HasPlayer();
    ++_fpsFramesInSample;
    if (Time().RealNow() <= _fpsNextMeasureTime)
        return;
    _fpsCurrentAverageFps = static_cast<int>(_fpsFramesInSample / FpsMeasurePeriodSeconds);
    _fpsFramesInSample = 0;
    _fpsNextMeasureTime += FpsMeasurePeriodSeconds;
}

float AdaptivePerformanceManager::GetDistanceToCameraFocus(const Vector3& position) const
{
    return Distance(position, _mainCameraFocusPosition);
}

float AdaptivePerformanceManager::GetMinWaitBetweenChunkUpdatesWhileOnFire(int volumeSize, Character* owner) const
{
    float wait = owner && owner->IsAlive() ? -1 : MinWaitForChunkUpdatesFoGarbageOnFire;
    for (const MinWaitBetweenChunkUpdatesForSize& entry : MinWaitBetweenChunkUpdatesForSizes)
    {
        if (entry.FrameVolume > volumeSize)
            break;
        wait = entry.MinWait;
    }
    return wait;
}

bool AdaptivePerformanceManager::ShouldSetFireToGarbageFromWeaponImpact(MechBodyPart* bodyPart, Character* damageOrigin,
                                                                        DamageSourceType damageSourceType) const
{
    if (!GameModeManager::ShouldDetachBodyParts())
        return false;
    if (!isLivingMainPlayer(damageOrigin))
        return belongsToMainPlayer(bodyPart);
    const bool takesMuchAtOnce =
        damageSourceType == DamageSourceType::Laser || damageSourceType == DamageSourceType::Hammer;
    return !takesMuchAtOnce || Chance().Value() < 0.25f;
}

bool AdaptivePerformanceManager::ShouldCreateGarbageFromVoxelDestruction(MechBodyPart* bodyPart,
                                                                         Character* damageOrigin,
                                                                         DamageSourceType damageSourceType) const
{
    constexpr int fewCharacters = 6;
    if (!GameModeManager::ShouldDetachBodyParts())
        return false;
    if (isLivingMainPlayer(damageOrigin) || belongsToMainPlayer(bodyPart) ||
        CharacterTracker::Instance()->GetNumCharactersAlive() <= fewCharacters || !_hasAlivePlayer || !bodyPart)
        return true;

    const float distance = GetDistanceToCameraFocus(bodyPart->Position());
    if (distance <= AlwaysGenerateGarbageInDistanceFromCameraFocus)
    {
        const bool makesMuch = damageSourceType == DamageSourceType::Hammer ||
                               damageSourceType == DamageSourceType::EnergyBeam ||
                               damageSourceType == DamageSourceType::Laser;
        return !GameModeManager::IsMultiplayer() || !makesMuch || Chance().Value() > 0.5f;
    }
    return distance <= GenerateMinorGarbageInDistanceFromCameraFocus && Chance().Value() > 0.25f;
}

} // namespace tarnwick
