#pragma once

#include "core/foundation/Unfinished.h"
#include "ui/menus/InteractableBehaviour.h"

namespace tarnwick
{

/// The end of a later chapter.
class EndChapterPanel : public InteractableBehaviour
{
public:
    void Show() { NotYet(); }
};

} // namespace tarnwick
