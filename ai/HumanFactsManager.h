#pragma once
#include "ai/HumanFactSet.h"
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "engine/base/Colour.h"

namespace tarnwick
{

/// Invents the humans whose minds fight, and knows their favourite colours.
class HumanFactsManager : public Singleton<HumanFactsManager>
{
public:
    virtual HumanFactSet GetRandomFactSet() const
    {
        NotYet();
        return {};
    }
    /// Of the present run; may be none.
    const HumanFactSet* GetCurrentHumanFacts() const
    {
        NotYet();
        return nullptr;
    }
    Colour GetFavColorValue(int /*favouriteColorIndex*/) const
    {
        NotYet();
        return Colour::White();
    }
    /// In which something of that colour is written.
    Colour GetTextColorForColor(const Colour& color) const
    {
        NotYet();
        return color;
    }
};

} // namespace tarnwick
