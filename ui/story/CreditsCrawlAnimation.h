#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The credits, rolling over the stars.
class CreditsCrawlAnimation : public GamePanel
{
public:
    void Show() { NotYet(); }
    void OnEscOrCancelButtonClicked() { NotYet(); }
};

} // namespace tarnwick
