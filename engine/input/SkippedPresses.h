#pragma once
#include <algorithm>
#include <cstddef>

namespace tarnwick
{

/// Every press and every release of a button gets a frame of its own. So if somebody hammers on a button while frames
/// are long, more and more of them wait, and the robot would go on striking for seconds. In a fight, this drops all
/// waiting presses of each button but the last one, together with their releases. `buttonOf` and `isPress` describe one
/// change. Returns how many changes were dropped.
template <class Changes, class ButtonOf, class IsPress>
int SkipPresses(Changes& changes, ButtonOf buttonOf, IsPress isPress)
{
    int dropped = 0;
    for (size_t i = changes.size(); i-- > 0;)
    {
        const auto isSame = [&, button = buttonOf(changes[i])](const auto& one) { return buttonOf(one) == button; };
        const auto press = changes.begin() + static_cast<std::ptrdiff_t>(i);
        const auto next =
            std::find_if(press + 1, changes.end(), [&](const auto& one) { return isSame(one) && isPress(one); });
        if (!isPress(changes[i]) || next == changes.end())
            continue;
        const auto kept = std::remove_if(press, next, isSame);
        dropped += static_cast<int>(next - kept);
        changes.erase(kept, next);
    }
    return dropped;
}

} // namespace tarnwick
