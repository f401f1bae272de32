#include "level/hazards/spikes/FloorSpikePanel.h"
#include "engine/session/Session.h"
#include "engine/world/RefValue.h"
#include "flow/GameFlowManager.h"
#include "level/hazards/FloorSpike.h"
#include "level/triggers/WhoEntered.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/character/Character.h"

namespace tarnwick
{

void FloorSpikePanel::Describe(TypeOf<FloorSpikePanel>& type)
{
    type.Field("Spikes", &FloorSpikePanel::Spikes);
    type.Field("WaitBetweenSpikes", &FloorSpikePanel::WaitBetweenSpikes);
    type.Field("WaitBeforeNextActivation", &FloorSpikePanel::WaitBeforeNextActivation);
}

void FloorSpikePanel::Attached()
{
    if (const std::string sections = SectionsOf(Self()); IsOwner() && !sections.empty())
        State()->SectionID = sections;
    State()->Position.AddCallback(this, &FloorSpikePanel::UpdateTransformFromState);
    State()->Rotation.AddCallback(this, &FloorSpikePanel::UpdateTransformFromState);
    State()->SpikeUpStartTime.AddCallback(this, &FloorSpikePanel::UpdateSpikeStartTime);
    State()->SectionID.AddCallback(this, &FloorSpikePanel::onSectionsChanged);
    if (IsOwner())
        return;
    UpdateTransformFromState();
    onSectionsChanged();
}

void FloorSpikePanel::UpdateTransformFromState()
{
    Self().SetPose(State()->Position, Quaternion::FromEuler(State()->Rotation));
}

void FloorSpikePanel::UpdateSpikeStartTime()
{
    for (size_t i = 0; i < Spikes.size(); ++i)
        Spikes[i]->StabUpWithStartTime(State()->SpikeUpStartTime + WaitBetweenSpikes * static_cast<float>(i));
}

void FloorSpikePanel::OnTriggerEnter(Collider& other)
{
    if (!IsOwner() || Time().Now <= _timeToEnableActivationAgain || GameFlowManager::Instance()->HasWonRound())
        return;
    const Character* robot = RobotOf(other);
    if (!robot || !robot->IsAlive())
        return;
    _timeToEnableActivationAgain =
        Time().Now + WaitBeforeNextActivation + WaitBetweenSpikes * static_cast<float>(Spikes.size());
    State()->SpikeUpStartTime = Time().ServerTime();
}

void SpikeTrapSpawner::Describe(TypeOf<SpikeTrapSpawner>& type)
{
    type.Method("TestSpikeActivation", &SpikeTrapSpawner::TestSpikeActivation).IncludeInLevelEditor();
}

void SpikeTrapSpawner::createHazard()
{
    FloorSpikePanel& panel = *TheSession().Instantiate(EntityTemplateTable::SpikeTrap).Find<FloorSpikePanel>();
    addToLevel(panel.Self());
    panel.State()->Position = Position();
    panel.State()->Rotation = Self().Euler();
    panel.UpdateTransformFromState();
    panel.State()->SectionID = copySectionsTo(panel.Self());
    panel.Self().Tag = "Untagged";
}

} // namespace tarnwick
