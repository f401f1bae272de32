#pragma once
#include "ai/HumanFactSet.h"

namespace tarnwick
{

/// What the records of runs ask of the manager of human facts. Ask through Neighbour<Humans>(); while there is none,
/// runs are nobody's.
class Humans
{
public:
    virtual ~Humans() = default;
    virtual HumanFactSet GetRandomFactSet() const { return {}; }
};

} // namespace tarnwick
