#pragma once
#include "engine/session/EntityBehaviour.h"
#include "level/hazards/HazardSpawner.h"
#include "net/schema/HazardStates.h"

namespace tarnwick
{

class BladeCutArea;
class Rotator;

/// Slides back and forth between two points and cuts whoever it meets. Where it is follows from its state and the
/// server's clock, on every peer. Once its level is won it comes to rest where it started.
class SawBlade : public EntityBehaviourOf<SawBladeState>
{
public:
    /// They cut on the way to the end, and on the way back.
    Ref<BladeCutArea> FrontBladeArea, BackBladeArea;
    Ref<Rotator> BladeRotator;

    static void Describe(TypeOf<SawBlade>& type);

    /// For good. One that its level keeps running takes no notice.
    void StopWhenReturnedToStart();
    void SetDisableStopAtEndOfLevel(bool value) { _disableStopAtEndOfLevel = value; }
    /// To where it begins.
    void UpdateTransformFromState();

    void Attached() override;
    void Detached() override { _isDetached = true; }
    void OnDisabled() override;
    void OnPhysicsStep() override;
    void OnTriggerEnter(Collider& other) override;

private:
    static void setCutting(BladeCutArea* area, bool isCutting);
    void rest();
    void onSectionsChanged() { FollowSections(Self(), State()->SectionID); }

    bool _shouldStopWhenReturnedToStart = false;
    bool _disableStopAtEndOfLevel = false;
    bool _wasMovingTowardsEnd = false;
    bool _isDetached = false;
    bool _isResting = false;
};

/// Where a level has a saw blade, and how that travels.
class SawBladeSpawner : public HazardSpawner
{
public:
    float TravelDistance = 0;
    /// Seconds from one end to the other.
    float MoveTime = 1;
    /// Of one way: 0.5 starts in the middle, 1.5 in the middle of the first way back.
    float OffsetFraction = 0;
    /// It travels straight ahead; otherwise to MoveToTransform.
    bool UseTravelDistanceValue = false;
    bool IsMindSpaceSawblade = false, IsStoryModeCeilingSawblade = false;
    Ref<Object> MoveToTransform;
    /// Shows the way in the editor.
    Ref<Object> PathCube;
    bool StopAtEndOfLevel = true;

    static void Describe(TypeOf<SawBladeSpawner>& type);

    Vector3 GetEndPositionWorld() const;
    void OnFrame() override;

protected:
    void createHazard() override;

private:
    void markWay(const Vector3& from) const;

    float _lastObservedTravelDistance = -1;
};

} // namespace tarnwick
