#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/Sized.h"
#include "engine/ui/Sprite.h"

namespace tarnwick
{

enum class FillFrom
{
    Nowhere,
    Left,
    Right,
    Bottom,
    Top,
    Clockwise,
    Anticlockwise
};

/// A picture stretched over its rectangle; without one, a plain area of its tint.
class Image final : public Graphic, public Sized
{
public:
    std::shared_ptr<tarnwick::Sprite> Sprite;
    /// Shown instead of the sprite: what a camera draws, a picture from elsewhere.
    std::shared_ptr<Texture> Picture;
    /// Repeats it at its own size instead of stretching.
    bool Tiled = false;
    bool KeepsProportions = false;
    /// Only a part is shown, from one side or round the centre: energy bars, cooldowns.
    FillFrom FillsFrom = FillFrom::Nowhere;
    float FillAmount = 1;

    static void Describe(TypeOf<Image>& type);
    void SetFillAmount(float amount) { FillAmount = Clamp01(amount); }

    float PreferredLength(int axis) const override;
    void Draw(Painter& painter, const Rect& area) override;
};

} // namespace tarnwick
