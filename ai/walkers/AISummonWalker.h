#pragma once
#include "ai/AIController.h"
#include "core/util/MinMaxRange.h"

namespace tarnwick
{

/// Knows whom it is after, however far away that is, and leaves it at that.
class AISummonWalker : public AIController
{
public:
    MinMaxRange SummonInterval;

    static void Describe(TypeOf<AISummonWalker>& type)
    {
        type.Base<AIController>();
        type.Field("SummonInterval", &AISummonWalker::SummonInterval);
    }
};

} // namespace tarnwick
