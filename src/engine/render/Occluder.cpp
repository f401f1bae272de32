#include "engine/render/Occluder.h"
#include "engine/describe/TypeOf.h"
#include "engine/render/Shown.h"
#include <algorithm>

namespace tarnwick
{

void Occluder::Describe(TypeOf<Occluder>& type)
{
    type.Field("Size", &Occluder::Size);
    type.Field("HoleCentre", &Occluder::HoleCentre);
    type.Field("HoleSize", &Occluder::HoleSize);
}

void Occluder::OnEnabled() { Enlist(Shown::Here().Occluders, *this); }

void Occluder::OnDisabled() { Strike(Shown::Here().Occluders, *this); }

void Occluder::Update(std::span<Occluder* const> all)
{
    // A lid that is only a little lower than the floor is seen through the hole, and must not be hidden by the floor.
    constexpr float step = 0.01f, gap = 0.3f;
    for (Occluder* occluder : all)
    {
        const Matrix& at = occluder->Self().Drawn();
        const Vector3 hole = at.Point({occluder->HoleCentre.X, 0, occluder->HoleCentre.Y});
        const auto isClosedBy = [&](const Occluder* lid)
        {
            const Vector3 way = lid->Self().Drawn().Origin - hole;
            return lid != occluder && lid->Size.X >= occluder->HoleSize.X && lid->Size.Y >= occluder->HoleSize.Y &&
                   way.Length() < gap && std::abs(Dot(at.Y, way)) < step;
        };
        occluder->_isOpen = occluder->HoleSize.X > 0 && std::ranges::none_of(all, isClosedBy);
    }
}

bool Occluder::Hides(const Bounds& box, const Vector3& eye) const
{
    // Something that only lies on the floor is visible from the other side; something that reaches up to it, such as a
    // shaft, is not.
    constexpr float flush = 0.01f, flat = 0.2f;
    const Matrix& at = Self().Drawn();
    const float above = Dot(at.Y, eye - at.Origin), side = above > 0 ? 1.0f : -1.0f;
    const Vector3 half = box.Extents();
    const float reach = std::abs(at.Y.X) * half.X + std::abs(at.Y.Y) * half.Y + std::abs(at.Y.Z) * half.Z,
                middle = side * Dot(at.Y, box.Centre() - at.Origin);
    if (std::abs(above) < flat || middle + reach > flush || middle - reach > -flat)
        return false;
    // Projects the corners of the box onto the floor, as seen from the camera.
    Vector2 low(Size.X, Size.Y), high = low * -1;
    for (int corner = 0; corner < 8; ++corner)
    {
        const Vector3 way = Vector3(corner & 1 ? box.Max.X : box.Min.X, corner & 2 ? box.Max.Y : box.Min.Y,
                                    corner & 4 ? box.Max.Z : box.Min.Z) -
                            eye;
        const Vector3 seen = eye + way * (above / -Dot(at.Y, way)) - at.Origin;
        const Vector2 place(Dot(at.X, seen), Dot(at.Z, seen));
        low = {std::min(low.X, place.X), std::min(low.Y, place.Y)};
        high = {std::max(high.X, place.X), std::max(high.Y, place.Y)};
    }
    if (low.X < Size.X / -2 || low.Y < Size.Y / -2 || high.X > Size.X / 2 || high.Y > Size.Y / 2)
        return false;
    const Vector2 hole = HoleSize / 2;
    return !_isOpen || high.X < HoleCentre.X - hole.X || low.X > HoleCentre.X + hole.X ||
           high.Y < HoleCentre.Y - hole.Y || low.Y > HoleCentre.Y + hole.Y;
}

} // namespace tarnwick
