#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/menus/InteractableBehaviour.h"

namespace tarnwick
{

/// The end of the second chapter.
class EndChapter2Panel : public InteractableBehaviour
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
