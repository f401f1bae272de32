#pragma once
#include "engine/world/Ref.h"
#include <memory>
#include <span>
#include <vector>

namespace tarnwick
{

class Material;
class MeshRenderer;
class ParticleSystem;

/// Makes objects that block the view transparent, and restores their materials afterwards. What burns on them shrinks.
class FadedThings
{
public:
    FadedThings() = default;
    ~FadedThings() { Restore(); }
    FadedThings(const FadedThings&) = delete;
    FadedThings& operator=(const FadedThings&) = delete;

    /// Call it every frame with the objects to fade out. Objects that have not been passed for a moment fade back in.
    /// Those that are also `filling` the picture vanish completely, because even a veil would tint all of it.
    void Update(std::span<MeshRenderer* const> inTheWay, std::span<MeshRenderer* const> filling, float seconds);
    /// Adds all objects that are still faded.
    void AddTo(std::vector<MeshRenderer*>& things) const;
    /// Restores all objects immediately.
    void Restore();

    static bool IsFaded(const Material& look);

private:
    struct Thing
    {
        Ref<MeshRenderer> Who;
        std::shared_ptr<Material> Usual, Veil;
        std::vector<Ref<ParticleSystem>> Flames;
        float Opacity = 1, Idle = 0;
    };
    static void shrinkFlames(const Thing& thing, float size);
    static void restore(const Thing& thing);

    std::vector<Thing> _things;
};

} // namespace tarnwick
