/*
 * Remembers a popout's tab, so that derived popouts can reach it.
 */
#include "ui/community/SocialTabPopout.h"
#include "ui/community/SocialTabButton.h"

namespace tarnwick
{

void SocialTabPopout::Initialize(SocialTabButton& button) { _tabButton = button; }

} // namespace tarnwick
