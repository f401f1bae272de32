#include "engine/ui/Cover.h"

#include "engine/ui/Canvas.h"

namespace tarnwick
{

namespace
{
struct ActiveCovers
{
    std::vector<Ref<Cover>> All;
};

bool isDrawnBefore(const Object& element, const Object& other)
{
    for (const Object* branch = &other; branch->Parent(); branch = branch->Parent())
        for (const Object* own = &element; own; own = own->Parent())
            if (own->Parent() == branch->Parent())
                return own->SiblingIndex() < branch->SiblingIndex();
    const Canvas *below = element.FindAbove<Canvas>(), *above = other.FindAbove<Canvas>();
    return below && above && below->Order < above->Order;
}
} // namespace

bool Cover::Covers(const Object& element)
{
    return std::ranges::any_of(
        App::Current().Kept<ActiveCovers>().All, [&](const Ref<Cover>& cover)
        { return cover && !element.IsBelow(cover->Self()) && isDrawnBefore(element, cover->Self()); });
}

void Cover::OnEnabled() { App::Current().Kept<ActiveCovers>().All.emplace_back(this); }

void Cover::OnDisabled()
{
    std::erase_if(App::Current().Kept<ActiveCovers>().All,
                  [this](const Ref<Cover>& cover) { return cover.Get() == this; });
}

} // namespace tarnwick
