#pragma once
#include "engine/session/EntityBehaviour.h"
#include "level/hazards/HazardSpawner.h"
#include "net/schema/HazardStates.h"

namespace tarnwick
{

class BladeCutArea;
class Rotator;

/// Slides back and forth between two points and cuts anyone it touches. Every peer computes its position from its state
/// and the server's clock. Once its level is won, it comes to rest where it started.
class SawBlade : public EntityBehaviourOf<SawBladeState>
{
public:
    /// The first cuts on the way to the end, the second on the way back.
    Ref<BladeCutArea> FrontBladeArea, BackBladeArea;
    Ref<Rotator> BladeRotator;

    static void Describe(TypeOf<SawBlade>& type);

    /// Permanent. Has no effect on a blade that its level keeps running.
    void StopWhenReturnedToStart();
    void SetDisableStopAtEndOfLevel(bool value) { _disableStopAtEndOfLevel = value; }
    /// Moves it to its start position.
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

/// Marks where a level has a saw blade, and defines how it travels.
class SawBladeSpawner : public HazardSpawner
{
public:
    float TravelDistance = 0;
    /// Seconds from one end to the other.
    float MoveTime = 1;
    /// Where it starts, as a fraction of the way: 0.5 is the middle of the way, 1.5 the middle of the first way back.
    float OffsetFraction = 0;
    /// Travels straight ahead by TravelDistance; otherwise it travels to MoveToTransform.
    bool UseTravelDistanceValue = false;
    bool IsMindSpaceSawblade = false, IsStoryModeCeilingSawblade = false;
    Ref<Object> MoveToTransform;
    /// Shows the path in the editor.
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
