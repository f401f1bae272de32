#pragma once
#include <string>

namespace tarnwick
{

/// What robots ask of the energy bar. Ask through Neighbour<EnergyDisplay>(); nothing happens while there is none.
class EnergyDisplay
{
public:
    virtual ~EnergyDisplay() = default;
    /// Shows for a moment why something did not work; the text is translated.
    virtual void SetErrorLabelVisible(const std::string& /*text*/) {}
};

} // namespace tarnwick
