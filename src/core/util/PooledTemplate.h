#pragma once
#include "core/util/PooledObject.h"
#include <memory>

namespace tarnwick
{

/// A pool of copies of one template, for objects that appear often and only live briefly. It is a field of the manager
/// that owns it:
///
///     PooledTemplate SparkPool;                       // type.Field("SparkPool", &AttackManager::SparkPool)
///     Object& spark = *SparkPool.InstantiateNewObject();
///     spark.SetPosition(where);
///     …
///     SparkPool.DestroyObject(spark);                 // back into the pool
///
/// An instance can also be destroyed without the pool's knowledge, for example together with its parent. The pool then
/// ignores it.
class PooledTemplate
{
public:
    /// Copied if UsePooledObjects is false. An instance then counts as active while its own active flag is set.
    Ref<Object> Template;
    /// Copied if UsePooledObjects is true. An instance then counts as active while its PooledObject is activated; the
    /// object itself is never switched off.
    Ref<PooledObject> PooledObjectTemplate;
    /// Adds a PooledTemplateReference to new instances, which leads back to the pool.
    bool AddPoolReference = false;
    /// Detaches instances from their parent when they are switched off. They keep their place in the world.
    bool UnparentOnDisable = false;
    /// The maximum number of instances kept for reuse; below 1 there is no limit. The pool creates new instances even
    /// beyond it.
    int MaxCount = -1;
    bool UsePooledObjects = false;

    PooledTemplate();
    ~PooledTemplate();
    /// Copies the settings, but not the instances.
    PooledTemplate(const PooledTemplate& other);
    PooledTemplate& operator=(const PooledTemplate& other);

    static void Describe(TypeOf<PooledTemplate>& type);

    /// Returns the first instance that is switched off, or a new one. The caller must set its pose and parent, because
    /// a reused instance still has the old ones.
    Object* InstantiateNewObject(bool forceNewInstance = false);
    /// Switches an instance off for reuse. Destroys it instead if `addToPool` is false or the pool is over its limit.
    void DestroyObject(Object& object, bool addToPool = true);
    /// Switches off all active instances without destroying them.
    void DestroyAllObjects();
    bool HasMaxedOutObjectsInPool() const;
    int GetNumActiveObjects() const;
    /// In the order of creation.
    std::vector<Object*> GetAllActiveObjects() const;
    std::vector<Object*> GetAllInstantiatedObjects() const;

    /// Points to the pool, or to null once the pool is gone.
    using Handle = std::shared_ptr<PooledTemplate*>;

private:
    struct Instance
    {
        Ref<Object> Root;
        Ref<PooledObject> Switch; // only if UsePooledObjects is true
    };
    static bool isThere(const Instance& instance);
    static bool isActive(const Instance& instance);
    void switchOff(const Instance& instance);

    std::vector<Instance> _instances;
    Handle _self;
};

} // namespace tarnwick
