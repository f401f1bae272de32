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

/// Shows a picture stretched over its rectangle, or a plain area in its tint if there is no picture.
class Image final : public Graphic, public Sized
{
public:
    std::shared_ptr<tarnwick::Sprite> Sprite;
    /// Shown instead of the sprite, for example a camera's picture or a downloaded one.
    std::shared_ptr<Texture> Picture;
    /// Repeats the picture at its own size instead of stretching it.
    bool Tiled = false;
    bool KeepsProportions = false;
    /// Shows only a part of the picture, from one side or around the centre. Meant for energy bars and cooldowns.
    FillFrom FillsFrom = FillFrom::Nowhere;
    float FillAmount = 1;

    static void Describe(TypeOf<Image>& type);
    void SetFillAmount(float amount) { FillAmount = Clamp01(amount); }

    float PreferredLength(int axis) const override;
    void Draw(Painter& painter, const Rect& area) override;
};

} // namespace tarnwick
