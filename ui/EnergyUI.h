#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The energy bar.
class EnergyUI : public Component
{
public:
    /// Shows for a moment why something did not work; the text is translated.
    void SetErrorLabelVisible(const std::string& /*text*/) { NotYet(); }
};

} // namespace tarnwick
