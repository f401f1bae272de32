#pragma once
#include "engine/session/EntityBehaviour.h"
#include "level/hazards/HazardSpawner.h"
#include "net/schema/HazardStates.h"

namespace tarnwick
{

class FloorSpike;

/// A panel in the floor whose spikes come up one after another when a robot steps on it. The server stores the time at
/// which that happened, and every peer moves the spikes accordingly.
class FloorSpikePanel : public EntityBehaviourOf<SpikeTrapState>
{
public:
    std::vector<Ref<FloorSpike>> Spikes;
    /// Seconds between two spikes, and the pause after the last one.
    float WaitBetweenSpikes = 0, WaitBeforeNextActivation = 0;

    static void Describe(TypeOf<FloorSpikePanel>& type);

    void UpdateSpikeStartTime();
    void UpdateTransformFromState();

    void Attached() override;
    void OnTriggerEnter(Collider& other) override;

private:
    void onSectionsChanged() { FollowSections(Self(), State()->SectionID); }

    double _timeToEnableActivationAgain = 0;
};

/// Marks where a level has such a panel.
class SpikeTrapSpawner : public HazardSpawner
{
public:
    static void Describe(TypeOf<SpikeTrapSpawner>& type);
    /// A button in the editor. It does nothing, because the editor has no spikes.
    void TestSpikeActivation() {}

protected:
    void createHazard() override;
};

} // namespace tarnwick
