#include "level/hazards/FloorSpike.h"
#include "combat/effects/FireManager.h"
#include "combat/weapons/BladeCutArea.h"
#include "engine/session/Session.h"

namespace tarnwick
{

void FloorSpike::Describe(TypeOf<FloorSpike>& type)
{
    type.Field("MinY", &FloorSpike::MinY);
    type.Field("MaxY", &FloorSpike::MaxY);
    type.Field("UpTime", &FloorSpike::UpTime);
    type.Field("DownTime", &FloorSpike::DownTime);
    type.Field("FireType", &FloorSpike::FireType);
}

void FloorSpike::OnCreated()
{
    _bladeCutArea = Find<BladeCutArea>();
    if (const FireManager* fires = FireManager::Instance())
        _bladeCutArea->SetFireSpreadDefinition(fires->GetFireSpreadDefinition(FireType));
}

void FloorSpike::setHeight(float height)
{
    const Vector3& at = Self().LocalPosition();
    Self().SetLocalPosition({at.X, _localStartPositionY + height, at.Z});
}

void FloorSpike::StabUpWithStartTime(float startTime)
{
    _startTime = startTime;
    _wasSpikingUp = true; // a client may learn of it only while the spike is already going down
    Self().SetActive(true);
    setHeight(MinY);
    if (_bladeCutArea) // null if the panel has been hidden since it was created
        _bladeCutArea->SetDamageActive(true);
}

void FloorSpike::OnPhysicsStep()
{
    const float time = Time().ServerTime() - _startTime;
    if (!TheSession().IsConnected())
        return;
    if (time < 0) // it may have risen already, because the clock goes back after the server has stood still
        return setHeight(MinY);
    if (time < UpTime)
    {
        setHeight(MinY + time / UpTime * (MaxY - MinY));
        _wasSpikingUp = true;
        return;
    }
    if (std::exchange(_wasSpikingUp, false))
        _bladeCutArea->SetDamageActive(false);
    if (time > UpTime + DownTime || DownTime <= 0)
        Self().SetActive(false);
    else
        setHeight(MaxY - (time - UpTime) / DownTime * (MaxY - MinY));
}

} // namespace tarnwick
