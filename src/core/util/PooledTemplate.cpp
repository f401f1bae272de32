/*
 * Hands out copies of a template and takes them back for reuse. _instances lists the copies made,
 * whether active or switched off; each request looks there for an idle one before it creates
 * another. Entries whose object is gone stay in the list until the next creation, so the other
 * methods filter them with isThere. Switching an instance can call listeners that use the pool
 * again, so the code works on copies of the entries wherever the list could change under it.
 */
#include "core/util/PooledTemplate.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/world/App.h"

namespace tarnwick
{

// _self is a shared cell that holds the pool's address. Instances keep the cell alive, so they can
// still look into it after the pool is gone.
PooledTemplate::PooledTemplate() : _self(std::make_shared<PooledTemplate*>(this)) {}

// Empties the shared cell, so that instances which outlive the pool find null instead of a
// dangling address.
PooledTemplate::~PooledTemplate() { *_self = nullptr; }

// Runs the default constructor first, so that the copy gets a cell of its own. With a shared cell,
// the end of one pool would cut off the instances of both.
PooledTemplate::PooledTemplate(const PooledTemplate& other) : PooledTemplate() { *this = other; }

PooledTemplate& PooledTemplate::operator=(const PooledTemplate& other)
{
    // _instances and _self are not assigned: the pool keeps its own instances, and their handles
    // still lead to it.
    Template = other.Template;
    PooledObjectTemplate = other.PooledObjectTemplate;
    AddPoolReference = other.AddPoolReference;
    UnparentOnDisable = other.UnparentOnDisable;
    MaxCount = other.MaxCount;
    UsePooledObjects = other.UsePooledObjects;
    return *this;
}

void PooledTemplate::Describe(TypeOf<PooledTemplate>& type)
{
    type.Field("Template", &PooledTemplate::Template);
    type.Field("PooledObjectTemplate", &PooledTemplate::PooledObjectTemplate);
    type.Field("AddPoolReference", &PooledTemplate::AddPoolReference);
    type.Field("UnparentOnDisable", &PooledTemplate::UnparentOnDisable);
    type.Field("MaxCount", &PooledTemplate::MaxCount);
    type.Field("UsePooledObjects", &PooledTemplate::UsePooledObjects);
}

/// An instance that is about to be destroyed at the end of the frame counts as gone. Otherwise its next user would lose
/// it.
bool PooledTemplate::isThere(const Instance& instance) { return instance.Root && !instance.Root->IsDoomed(); }

bool PooledTemplate::isActive(const Instance& instance)
{
    return isThere(instance) && (instance.Switch ? instance.Switch->IsActivated() : instance.Root->IsActiveSelf());
}

void PooledTemplate::switchOff(const Instance& instance)
{
    if (instance.Switch)
        instance.Switch->Deactivate();
    else
        instance.Root->SetActive(false);
    // Root is checked again because Deactivate calls listeners, and these may have destroyed the
    // object.
    if (UnparentOnDisable && instance.Root)
        instance.Root->SetParent(nullptr);
}

Object* PooledTemplate::InstantiateNewObject(bool forceNewInstance)
{
    if (!forceNewInstance)
        for (const Instance& instance : _instances)
            if (isThere(instance) && !isActive(instance))
            {
                // Copied before the switch, because a listener may request another instance. The
                // list could then grow and leave `instance` dangling.
                Ref<Object> root = instance.Root;
                if (instance.Switch)
                    instance.Switch->Activate();
                else
                    root->SetActive(true);
                return root;
            }
    // Removes only entries whose object no longer exists. Doomed objects stay listed until then,
    // so DestroyObject can still find them.
    std::erase_if(_instances, [](const Instance& instance) { return !instance.Root; });
    App& app = App::Current();
    Instance made;
    if (UsePooledObjects)
    {
        made.Switch = app.World.Instantiate(*PooledObjectTemplate);
        made.Root = made.Switch->Self();
    }
    else
        made.Root = app.World.Instantiate(*Template);
    if (AddPoolReference)
        made.Root->Add<PooledTemplateReference>().OwnerPool = _self;
    _instances.push_back(made);
    return made.Root;
}

void PooledTemplate::DestroyObject(Object& object, bool addToPool)
{
    Log& log = TheLog();
    // This only logs. The object is still looked up and handled below.
    if (UsePooledObjects && !object.Find<PooledObject>()) // plain templates do not need one
        log.Error("Trying to remove pooled object without PooledObject component! " + object.Name);
    auto found = std::find_if(_instances.begin(), _instances.end(),
                              [&](const Instance& instance) { return instance.Root.Get() == &object; });
    if (found == _instances.end())
    {
        log.Error("Trying to remove pooled object not created by us! " + object.Name);
        return;
    }
    // The count still includes the returned object. With a MaxCount of 2 and three existing
    // instances, 3 > 2 destroys this one; with two instances, 2 > 2 is false and it is kept.
    if (!addToPool || HasMaxedOutObjectsInPool())
    {
        object.SetParent(nullptr);
        object.Destroy();
        return;
    }
    // Passes a copy, because listeners may add instances and so invalidate `found`.
    switchOff(Instance(*found));
}

void PooledTemplate::DestroyAllObjects()
{
    // Loops over a copy for the same reason. isActive is asked at each step, so an instance that a
    // listener has already switched off is skipped.
    for (const Instance& instance : std::vector<Instance>(_instances))
        if (isActive(instance))
            switchOff(instance);
}

bool PooledTemplate::HasMaxedOutObjectsInPool() const
{
    // Counts idle instances as well as active ones.
    return MaxCount >= 1 && std::count_if(_instances.begin(), _instances.end(), isThere) > MaxCount;
}

int PooledTemplate::GetNumActiveObjects() const
{
    return static_cast<int>(std::count_if(_instances.begin(), _instances.end(), isActive));
}

std::vector<Object*> PooledTemplate::GetAllActiveObjects() const
{
    std::vector<Object*> all;
    for (const Instance& instance : _instances)
        if (isActive(instance))
            all.push_back(instance.Root);
    return all;
}

std::vector<Object*> PooledTemplate::GetAllInstantiatedObjects() const
{
    std::vector<Object*> all;
    for (const Instance& instance : _instances)
        if (isThere(instance))
            all.push_back(instance.Root);
    return all;
}

} // namespace tarnwick
