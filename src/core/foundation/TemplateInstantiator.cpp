/*
 * Gives a copy of the template the placeholder's parent and pose, lets a subclass adjust it, then
 * destroys the placeholder.
 */
#include "core/foundation/TemplateInstantiator.h"
#include "core/foundation/GameRules.h"
#include "core/foundation/Singleton.h"

namespace tarnwick
{

void TemplateInstantiator::Describe(TypeOf<TemplateInstantiator>& type)
{
    type.Field("Template", &TemplateInstantiator::Template);
    type.Field("UseScale", &TemplateInstantiator::UseScale);
}

void TemplateInstantiator::OnStarted()
{
    // Without any GameRules the copy is made.
    if (const GameRules* rules = Above<GameRules>(); rules && rules->IsInEditorMode())
        return;
    Object& instance = App::Current().World.Instantiate(*Template);
    instance.SetParent(Self().Parent());
    instance.SetPose(Position(), Rotation());
    // The local scale carries over as it is because both share a parent.
    if (UseScale)
        instance.SetLocalScale(Self().LocalScale());
    OnTemplateInstantiated(instance);
    Self().Destroy();
}

} // namespace tarnwick
