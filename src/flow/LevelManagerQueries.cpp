/*
 * Finds the objects of a level that other code asks for, in two ways. Jump pads, hazards and laser
 * sources enter and leave lists in _tracked, and nearestOf picks the closest from those. Spawn
 * points and checkpoints are searched for in the scene at each call through firstShown, and melee
 * areas through their own list of references. Objects that enter a list must leave it again when
 * they go, as LevelHazard does here.
 */
#include "combat/AutomatedLaserBlastSource.h"
#include "combat/weapons/MeleeImpactArea.h"
#include "combat/weapons/MeleeImpactAreaReference.h"
#include "flow/GameModeManager.h"
#include "flow/LevelHazard.h"
#include "flow/LevelManager.h"
#include "flow/levels/TrackedLevelObjects.h"
#include "level/hazards/JumpPad.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/sections/SectionMember.h"
#include "story/OutsideArenaSpawnPoint.h"
#include "story/StoryCheckpoint.h"

namespace tarnwick
{

namespace
{
// Marks a candidate as rejected. nearestOf starts with this value and accepts only smaller ones,
// so a rejected candidate can't be chosen.
constexpr float outOfTheQuestion = std::numeric_limits<float>::infinity();

// Calls distanceTo once for each candidate that still exists. With the distances 5, infinity, 3
// and 3, the third candidate is returned: the last one is not smaller, so the earlier one stays.
template <class T, class HowFar>
T* nearestOf(const std::vector<Ref<T>>& candidates, HowFar distanceTo)
{
    T* nearest = nullptr;
    float least = outOfTheQuestion;
    for (T* candidate : candidates)
        if (const float distance = candidate ? distanceTo(*candidate) : outOfTheQuestion; distance < least)
        {
            nearest = candidate;
            least = distance;
        }
    return nearest;
}

template <class T>
void untrack(std::vector<Ref<T>>& tracked, const T& leaving)
{
    // Removes entries whose object is gone along with the leaving one. An object that is not in
    // the list is no problem.
    std::erase_if(tracked, [&](const T* one) { return !one || one == &leaving; });
}

/// Returns the first matching component of the scene that is in a visible section.
template <class T, class Fits>
T* firstShown(Fits fits)
{
    for (T* one : App::Current().World.All<T>())
        if (SectionMember* member = one->template Find<SectionMember>();
            !one->IsDoomed() && fits(*one) && (!member || member->ShouldShowSection()))
            return one;
    return nullptr;
}
} // namespace

// --- Objects that enemies react to ---

void LevelHazard::OnStarted()
{
    // The manager may not exist, for example while the game is shutting down. The same check is
    // needed in OnDestroyed.
    if (LevelManager* levels = LevelManager::Instance())
        levels->TrackLevelHazard(*this);
}

void LevelHazard::OnDestroyed()
{
    if (LevelManager* levels = LevelManager::Instance())
        levels->UnTrackLevelHazard(*this);
}

void LevelManager::TrackJumpPad(JumpPad& jumpPad)
{
    // Pads in the level editor are left out, so searches there find none of them. UnTrackJumpPad
    // needs no such check, because removing an unlisted pad changes nothing.
    if (!GameModeManager::IsInLevelEditor())
        _tracked->JumpPads.emplace_back(jumpPad);
}

void LevelManager::UnTrackJumpPad(JumpPad& jumpPad) { untrack(_tracked->JumpPads, jumpPad); }
void LevelManager::TrackLevelHazard(LevelHazard& levelHazard) { _tracked->Hazards.emplace_back(levelHazard); }
void LevelManager::UnTrackLevelHazard(LevelHazard& levelHazard) { untrack(_tracked->Hazards, levelHazard); }
void LevelManager::TrackAutomatedLaserBlastSource(AutomatedLaserBlastSource& source)
{
    _tracked->LaserSources.emplace_back(source);
}
void LevelManager::UnTrackAutomatedLaserBlastSource(AutomatedLaserBlastSource& source)
{
    untrack(_tracked->LaserSources, source);
}

Object* LevelManager::GetClosestJumppadTransformsBelowY(const Vector3& position, float belowWorldY) const
{
    const auto distanceTo = [&](const JumpPad& pad)
    {
        const float distance = Distance(pad.Position(), position);
        // A limit of 0 or less means no limit. At a distance of 12, a pad with the limit 10 is
        // rejected, while one with the limit 0 counts with 12.
        const bool isInReach = pad.AIMaxSeekDistance <= 0 || distance <= pad.AIMaxSeekDistance;
        // The three conditions are tested together. A pad exactly at belowWorldY is rejected.
        return pad.Self().IsActive() && pad.Position().Y < belowWorldY && isInReach ? distance : outOfTheQuestion;
    };
    const JumpPad* pad = nearestOf(_tracked->JumpPads, distanceTo);
    return pad ? &pad->Self() : nullptr;
}

LevelHazard* LevelManager::GetClosestLevelHazard(const Vector3& position) const
{
    return nearestOf(_tracked->Hazards,
                     [&](const LevelHazard& hazard) { return Distance(hazard.Position(), position); });
}

AutomatedLaserBlastSource* LevelManager::GetClosestAutomatedLaserSource(const Vector3& position) const
{
    // Large but finite, unlike outOfTheQuestion, so such a source can still be chosen. With one of
    // them 5 away and a normal source 30 away, the normal one wins; alone, it is returned because
    // 1000000 is less than infinity.
    constexpr float lastOfAll = 1000000;
    return nearestOf(_tracked->LaserSources, [&](const AutomatedLaserBlastSource& source)
                     { return source.DepriotizeIfOthersPresent ? lastOfAll : Distance(source.Position(), position); });
}

// --- Objects in the level ---

OutsideArenaSpawnPoint* LevelManager::GetOutsideArenaSpawnPointForInitialSpawn(bool isFirstEscapedHuman) const
{
    return firstShown<OutsideArenaSpawnPoint>(
        [&](const OutsideArenaSpawnPoint& point)
        {
            // The argument selects which of the two flags must be set. There is no fallback to the
            // other one.
            return !point.DisableForInitialSpawning &&
                   (isFirstEscapedHuman ? point.IsFirstEscapedHuman : point.IsSecondEscapedHuman);
        });
}

StoryCheckpoint* LevelManager::GetActiveStoryCheckPointInLevel(bool targetStoryAlly) const
{
    // The flag must be equal, so asking for the player's checkpoint does not return one that
    // spawns an ally.
    return firstShown<StoryCheckpoint>([&](const StoryCheckpoint& point)
                                       { return point.SpawnStoryAlly == targetStoryAlly; });
}

MeleeImpactArea* LevelManager::GetNonMovingMeleeImpactAreaWithID(int environmentMeleeAreaID) const
{
    // Unlike firstShown, this ignores whether a section is visible. The first reference with the
    // index decides, and its ImpactArea is returned as it is.
    for (const MeleeImpactAreaReference* reference : MeleeImpactAreaReference::All())
        if (const ObjectPlacedInLevel* placed = reference ? reference->Find<ObjectPlacedInLevel>() : nullptr;
            placed && placed->UniqueIndex == environmentMeleeAreaID)
            return reference->ImpactArea;
    return nullptr;
}

} // namespace tarnwick
