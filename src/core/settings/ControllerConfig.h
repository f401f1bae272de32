#pragma once
#include "engine/describe/TypeOf.h"
#include <map>

namespace tarnwick
{

/// The player's key and button mappings, in the format of the input library. Nothing else reads them.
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
