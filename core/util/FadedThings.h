#pragma once
#include "engine/world/Ref.h"
#include <memory>
#include <span>
#include <vector>

namespace tarnwick
{

class Material;
class MeshRenderer;

/// Lets light through what stands in the way of a view, and gives each thing its own look back afterwards.
class FadedThings
{
public:
    FadedThings() = default;
    ~FadedThings() { Restore(); }
    FadedThings(const FadedThings&) = delete;
    FadedThings& operator=(const FadedThings&) = delete;

    /// In every frame: these fade out. Whatever has not been named for a moment comes back.
    void Update(std::span<MeshRenderer* const> inTheWay, float seconds);
    /// All at once.
    void Restore();

    static bool IsFaded(const Material& look);

private:
    struct Thing
    {
        Ref<MeshRenderer> Who;
        std::shared_ptr<Material> Usual, Veil;
        float Opacity = 1, Idle = 0;
    };
    static void restore(const Thing& thing);

    std::vector<Thing> _things;
};

} // namespace tarnwick
