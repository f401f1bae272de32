#include "combat/weapons/MeleeImpactAreaReference.h"
#include "combat/weapons/MeleeImpactArea.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
std::vector<Ref<MeleeImpactAreaReference>>& meleeImpactAreaReferences()
{
    struct Listed
    {
        std::vector<Ref<MeleeImpactAreaReference>> References;
    };
    return App::Current().Kept<Listed>().References;
}
} // namespace

void MeleeImpactAreaReference::Describe(TypeOf<MeleeImpactAreaReference>& type)
{
    type.Field("DisableDamage", &MeleeImpactAreaReference::DisableDamage);
    type.Field("ImpactArea", &MeleeImpactAreaReference::ImpactArea);
}

const std::vector<Ref<MeleeImpactAreaReference>>& MeleeImpactAreaReference::All()
{
    return meleeImpactAreaReferences();
}

void MeleeImpactAreaReference::OnEnabled() { meleeImpactAreaReferences().emplace_back(*this); }
void MeleeImpactAreaReference::OnDisabled() { std::erase(meleeImpactAreaReferences(), this); }

void MeleeImpactAreaReference::OnStarted()
{
    if (DisableDamage && ImpactArea)
        ImpactArea->Self().SetActive(false);
}

} // namespace tarnwick
