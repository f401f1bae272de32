#pragma once
#include "engine/describe/TypeOf.h"
#include <map>

namespace tarnwick
{

/// The player's mappings of keys and buttons, as the input library writes them; nobody else reads them.
class ControllerConfig
{
public:
    std::map<std::string, std::string> KeyValuePrefs;

    static void Describe(TypeOf<ControllerConfig>& type)
    {
        type.Field("KeyValuePrefs", &ControllerConfig::KeyValuePrefs);
    }
};

} // namespace tarnwick
