/*
 * Keeps, for each listed component type, a map from an object's number to the component found on
 * it, so that a repeated question costs a hash lookup instead of a search. The public getters only
 * pick the type and hand over to get, which uses the cache of that type in the _caches tuple, or
 * searches directly if there is no CacheManager. Entries stay until CreateOrClearInstance empties
 * all caches together. A new kind of lookup needs a forward declaration, a getter and an entry in
 * the tuple.
 */
#pragma once
#include "core/foundation/Singleton.h"
#include <tuple>
#include <unordered_map>

namespace tarnwick
{

// Declarations are enough here because the getters are templates. Their bodies are only
// instantiated where someone calls them, and that is where the full type is needed.
class AntiMissileBattleCruiserProjectile;
class ArrowProjectile;
class BaseBodyPart;
class BattleCruiserController;
class BattleCruiserMissile;
class BattleCruiserShields;
class BulletProjectile;
class Character;
class Chunk;
class ConveyorBelt;
class FirstPersonMover;
class GarbageTarget;
class IgnoreAsPlayerTrigger;
class JumpPadReference;
class LevelEditorPlaySound;
class MechBodyPart;
class MindSpaceBodyPart;
class MovingPlatform;
class ParticleSystem;
class SwordBlockArea;
class Volume;

/// Caches component lookups for objects that contacts and hit tests report many times per step:
///
///     MechBodyPart* part = CacheManager::GetMechBodyPart(collider.Self());
///
/// Each function returns the component on exactly that object, or null. If a component is added after the first lookup,
/// it is only found once the caches have been cleared. Code that starts a game or clears a level does that. Include the
/// header of the component type that you look up.
class CacheManager : public Singleton<CacheManager>
{
public:
    /// The cached results for one component type.
    template <class T>
    class CacheForGetComponent
    {
    public:
        // A search that finds nothing is remembered as well: an object without the component is
        // searched once, and later calls return null straight away.
        T* GetScript(const Object& transform)
        {
            // Finds the entry or makes an empty one in a single step. The entry of a destroyed
            // object stays until Clear, so its number must not pass to another object before then.
            auto [known, isNew] = _transformToObject.try_emplace(transform.Lives()->Number);
            if (isNew)
                known->second = transform.Find<T>();
            return known->second;
        }
        void Clear() { _transformToObject.clear(); }

    private:
        std::unordered_map<uint64_t, Ref<T>> _transformToObject;
    };

    // Callers normally leave T out. A different T compiles only if it is also listed in _caches.
    template <class T = FirstPersonMover>
    static T* GetFirstPersonMover(const Object& transform)
    {
        return get<T>(transform);
    }
    // Character has a cache of its own, so an object that was asked for both FirstPersonMover and
    // Character has an entry in each.
    template <class T = Character>
    static T* GetCharacter(const Object& transform)
    {
        return get<T>(transform);
    }
    template <class T = GarbageTarget>
    static T* GetGarbageTarget(const Object& transform)
    {
        return get<T>(transform);
    }
    template <class T = MovingPlatform>
    static T* GetMovingPlatform(const Object& transform)
    {
        return get<T>(transform);
    }
    template <class T = JumpPadReference>
    static T* GetJumpPadReference(const Object& transform)
    {
        return get<T>(transform);
    }
    template <class T = ConveyorBelt>
    static T* GetConveyorBelt(const Object& transform)
    {
        return get<T>(transform);
    }
    template <class T = Chunk>
    static T* GetChunk(const Object& transform)
    {
        return get<T>(transform);
    }
    template <class T = Volume>
    static T* GetVolume(const Object& transform)
    {
        return get<T>(transform);
    }
    template <class T = MechBodyPart>
    static T* GetMechBodyPart(const Object& transform)
    {
        return get<T>(transform);
    }
    template <class T = IgnoreAsPlayerTrigger>
    static T* GetIgnoreAsPlayerTrigger(const Object& transform)
    {
        return get<T>(transform);
    }
    template <class T = BulletProjectile>
    static T* GetBulletProjectile(const Object& transform)
    {
        return get<T>(transform);
    }
    template <class T = ArrowProjectile>
    static T* GetArrowProjectile(const Object& transform)
    {
        return get<T>(transform);
    }
    template <class T = SwordBlockArea>
    static T* GetSwordBlockArea(const Object& transform)
    {
        return get<T>(transform);
    }
    template <class T = ParticleSystem>
    static T* GetParticleSystem(const Object& transform)
    {
        return get<T>(transform);
    }
    template <class T = BattleCruiserController>
    static T* GetBattleCruiserController(const Object& transform)
    {
        return get<T>(transform);
    }
    template <class T = BattleCruiserShields>
    static T* GetBattleCruiserShields(const Object& transform)
    {
        return get<T>(transform);
    }
    template <class T = AntiMissileBattleCruiserProjectile>
    static T* GetAntiMissileProjectile(const Object& targetTransform)
    {
        return get<T>(targetTransform);
    }
    template <class T = BattleCruiserMissile>
    static T* GetBattlecruiserMissile(const Object& missileTransform)
    {
        return get<T>(missileTransform);
    }
    template <class T = LevelEditorPlaySound>
    static T* GetPlaySound(const Object& targetTransform)
    {
        return get<T>(targetTransform);
    }
    template <class T = BaseBodyPart>
    static T* GetBaseBodyPart(const Object& targetTransform)
    {
        return get<T>(targetTransform);
    }
    template <class T = MindSpaceBodyPart>
    static T* GetMindSpaceBodyPart(const Object& targetTransform)
    {
        return get<T>(targetTransform);
    }

    /// Clears all caches. Call it when many objects of the world have been replaced.
    static void CreateOrClearInstance()
    {
        // Creates nothing, despite the name; without an instance it only logs an error. The lambda
        // receives every cache in the tuple, so a type added to _caches is cleared without a
        // change here.
        if (CacheManager* there = Instance())
            std::apply([](auto&... caches) { (caches.Clear(), ...); }, there->_caches);
        else
            TheLog().Error("Instance of CacheManager is null, are you sure that it is on the scene?");
    }

private:
    template <class T>
    static T* get(const Object& transform)
    {
        CacheManager* there = Instance();
        // Without an instance the component is searched for on every call. The cast gives both
        // branches the type T*.
        return there ? std::get<CacheForGetComponent<T>>(there->_caches).GetScript(transform)
                     : static_cast<T*>(transform.Find<T>());
    }

    template <class... Kinds>
    using CachesOf = std::tuple<CacheForGetComponent<Kinds>...>;
    // The order does not matter, but each type may appear only once, because std::get by type does
    // not compile if the tuple holds duplicates.
    CachesOf<FirstPersonMover, Character, GarbageTarget, MovingPlatform, JumpPadReference, ConveyorBelt, Chunk, Volume,
             MechBodyPart, IgnoreAsPlayerTrigger, BulletProjectile, ArrowProjectile, SwordBlockArea, ParticleSystem,
             BattleCruiserController, BattleCruiserShields, AntiMissileBattleCruiserProjectile, BattleCruiserMissile,
             LevelEditorPlaySound, BaseBodyPart, MindSpaceBodyPart>
        _caches;
};

} // namespace tarnwick
