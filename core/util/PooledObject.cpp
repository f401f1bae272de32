#include "core/util/PooledObject.h"
#include "engine/world/App.h"

namespace tarnwick
{

void PooledObject::Describe(TypeOf<PooledObject>& type)
{
    type.Field("ObjectsToDisable", &PooledObject::ObjectsToDisable);
}

void PooledObject::Activate()
{
    if (_isActivated)
        TheLog().Message("Trying to activate an already activated object.");
    else
        switchTo(true);
}

void PooledObject::Deactivate()
{
    if (!_isActivated)
        TheLog().Message("Trying to deactivate an already deactivated object.");
    else
        switchTo(false);
}

void PooledObject::switchTo(bool activated)
{
    _isActivated = activated;
    for (const Ref<Object>& object : ObjectsToDisable)
        if (object)
            object->SetActive(activated);
    OnActivate(activated);
}

} // namespace tarnwick
