#include "ui/widgets/MessageButton.h"

#include "ui/GameUIRoot.h"
#include "ui/menus/MessageMenu.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void MessageButton::Describe(TypeOf<MessageButton>& type)
{
    type.Field("Title", &MessageButton::Title);
    type.Field("Text", &MessageButton::Text);
    type.Method("Show", &MessageButton::Show);
}

void MessageButton::Show()
{
    GameUIRoot::Instance()->MessageMenu->Show({.Title = Translated(Title), .Description = Translated(Text)});
}

} // namespace tarnwick
