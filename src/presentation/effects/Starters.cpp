#include "presentation/effects/Starters.h"
#include "engine/world/App.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

void PlayPS_OnEnable::Describe(TypeOf<PlayPS_OnEnable>& type)
{
    type.Field("ExplosionParticleSystem", &PlayPS_OnEnable::ExplosionParticleSystem);
}

void PS_Emission_ParentScale::Describe(TypeOf<PS_Emission_ParentScale>& type)
{
    type.Field("EmissionRatePerArea", &PS_Emission_ParentScale::EmissionRatePerArea);
    type.Field("ScaleTarget", &PS_Emission_ParentScale::ScaleTarget);
}

void PS_Emission_ParentScale::OnStarted()
{
    Find<ParticleSystem>()->Rate = EmissionRatePerArea * ScaleTarget->LocalScale().X * ScaleTarget->LocalScale().Z;
}

void ActivateObjectsOnStart::Describe(TypeOf<ActivateObjectsOnStart>& type)
{
    type.Field("Objects", &ActivateObjectsOnStart::Objects);
}

void ActivateObjectsOnStart::OnStarted()
{
    for (Object* object : Objects)
        if (object)
            object->SetActive(true);
}

void HideObjectAnimatorCallback::Describe(TypeOf<HideObjectAnimatorCallback>& type)
{
    type.Method("HideThis", &HideObjectAnimatorCallback::HideThis).ClipsMayCall();
}

} // namespace tarnwick
