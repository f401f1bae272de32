#pragma once

namespace tarnwick
{

/// Gives the body parts below it other materials than usual. A model shown again after it was hidden asks for them
/// anew.
class BodyPartMaterials
{
public:
    virtual ~BodyPartMaterials() = default;
    virtual void SwapMaterials() = 0;
};

} // namespace tarnwick
