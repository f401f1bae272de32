/*
 * Writes a share of a total into a label as a whole number, at the start and then whenever it
 * changes.
 */
#include "story/StoredHumansCounter.h"
#include "engine/ui/Label.h"

namespace tarnwick
{

void StoredHumansCounter::Describe(TypeOf<StoredHumansCounter>& type)
{
    using T = StoredHumansCounter;
    type.Field("Total", &T::Total).IncludeInLevelEditor({.MinValue = 0});
    type.Field("Share", &T::Share).IncludeInLevelEditor({.MinValue = 0, .MaxValue = 1, .CanBeAnimated = true});
    type.Field("Number", &T::Number);
}

void StoredHumansCounter::show()
{
    // Rounds down: a total of 7 with a share of 0.5 shows 3.
    const int count = static_cast<int>(Total * static_cast<double>(std::clamp(Share, 0.0f, 1.0f)));
    if (!Number || count == _shown)
        return;
    _shown = count;
    Number->Text = std::to_string(count);
}

} // namespace tarnwick
