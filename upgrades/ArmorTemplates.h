#pragma once
#include "engine/world/Ref.h"
#include <vector>

namespace tarnwick
{

class Object;

/// The pieces of armour that fit a robot. The armour manager has those for all: ask through
/// Neighbour<ArmorTemplates>(). A component of this kind on a robot or its model replaces them.
class ArmorTemplates
{
public:
    virtual ~ArmorTemplates() = default;
    virtual std::vector<Ref<Object>> GetArmorTemplates() const { return {}; }
};

} // namespace tarnwick
