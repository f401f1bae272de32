#include "ui/community/Caption.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void ShowCaption(Label& label, const std::string& title)
{
    constexpr size_t mostLetters = 80;
    const Rectangle& frame = *label.Find<Rectangle>();
    const auto hasRoom = [&]
    { return label.Wraps ? label.PreferredHeight() <= frame.Height() + 1 : label.PreferredWidth() <= frame.Width(); };
    size_t letters = std::min(ToCodePoints(title).size(), mostLetters);
    for (label.Text = ShortLine(title, letters); letters > 1 && !hasRoom();)
        label.Text = ShortLine(title, --letters);
}

} // namespace tarnwick
