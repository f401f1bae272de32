#pragma once
#include "core/util/PooledObject.h"
#include <memory>

namespace tarnwick
{

/// A pool of copies of one template, for what appears often and lives briefly. It is a field of the manager that owns
/// it:
///
///     PooledTemplate SparkPool;                       // type.Field("SparkPool", &AttackManager::SparkPool)
///     Object& spark = *SparkPool.InstantiateNewObject();
///     spark.SetPosition(where);
///     …
///     SparkPool.DestroyObject(spark);                 // back into the pool
///
/// An instance may be destroyed behind the pool's back, with a parent for example: the pool leaves it out from then on.
class PooledTemplate
{
public:
    /// Copied when UsePooledObjects is false. An instance is then active while its own active flag is set.
    Ref<Object> Template;
    /// Copied when UsePooledObjects is true. An instance is then active while its PooledObject is activated; its object
    /// is never switched off.
    Ref<PooledObject> PooledObjectTemplate;
    /// New instances get a PooledTemplateReference, by which they find back.
    bool AddPoolReference = false;
    /// What is switched off leaves its parent and keeps its place in the world.
    bool UnparentOnDisable = false;
    /// The most instances that are kept for reuse; no limit below 1. It never refuses a request.
    int MaxCount = -1;
    bool UsePooledObjects = false;

    PooledTemplate();
    ~PooledTemplate();
    /// A copy has the same settings and no instances.
    PooledTemplate(const PooledTemplate& other);
    PooledTemplate& operator=(const PooledTemplate& other);

    static void Describe(TypeOf<PooledTemplate>& type);

    /// The first that is switched off, or a new one. The caller sets pose and parent; one that is used again still has
    /// its old ones.
    Object* InstantiateNewObject(bool forceNewInstance = false);
    /// Switches an instance off for reuse, or destroys it when `addToPool` is false or the pool is over its limit.
    void DestroyObject(Object& object, bool addToPool = true);
    /// Switches off all that are active; destroys none.
    void DestroyAllObjects();
    bool HasMaxedOutObjectsInPool() const;
    int GetNumActiveObjects() const;
    /// In the order in which they were made.
    std::vector<Object*> GetAllActiveObjects() const;
    std::vector<Object*> GetAllInstantiatedObjects() const;

    /// Leads to the pool as long as there is one.
    using Handle = std::shared_ptr<PooledTemplate*>;

private:
    struct Instance
    {
        Ref<Object> Root;
        Ref<PooledObject> Switch; // in that mode only
    };
    static bool isThere(const Instance& instance);
    static bool isActive(const Instance& instance);
    void switchOff(const Instance& instance);

    std::vector<Instance> _instances;
    Handle _self;
};

} // namespace tarnwick
