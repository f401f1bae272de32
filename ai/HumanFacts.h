#pragma once
#include "engine/base/Colour.h"

namespace tarnwick
{

/// What lower folders ask of the manager that knows the humans whose minds fight. Ask through Neighbour<HumanFacts>();
/// the answer here holds while there is none.
class HumanFacts
{
public:
    virtual ~HumanFacts() = default;
    /// In which the current human's favourite colour is written.
    virtual Colour GetCurrentTextColor() const { return Colour::White(); }
};

} // namespace tarnwick
