#pragma once
#include "ai/AIController.h"
#include "core/util/MinMaxRange.h"

namespace tarnwick
{

/// Selects a target at any distance, but does nothing else.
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
