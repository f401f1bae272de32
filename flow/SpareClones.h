#pragma once

namespace tarnwick
{

/// What the records of runs ask of the clone manager. Ask through Neighbour<SpareClones>().
class SpareClones
{
public:
    virtual ~SpareClones() = default;
    /// Of a new run.
    virtual int GetNumStartingClones() const { return 0; }
};

} // namespace tarnwick
