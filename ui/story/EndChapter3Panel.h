#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/menus/InteractableBehaviour.h"

namespace tarnwick
{

/// The end of the third chapter.
class EndChapter3Panel : public InteractableBehaviour
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
