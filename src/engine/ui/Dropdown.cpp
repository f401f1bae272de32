#include "engine/ui/Dropdown.h"
#include "engine/ui/Interface.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"

namespace tarnwick
{

namespace
{
constexpr float fadeSeconds = 0.1f;

/// Covers the whole screen below an open list. A press outside the list closes it.
class DropdownBackdrop final : public Component, public PointerReceiver
{
public:
    Ref<Dropdown> Owner;
    static void Describe(TypeOf<DropdownBackdrop>&) {}
    void OnPointerDown(const PointerEvent&) override { Owner->Hide(); }
};
} // namespace

void DropdownOption::Describe(TypeOf<DropdownOption>& type)
{
    type.Field("Text", &DropdownOption::Text);
    type.Field("Picture", &DropdownOption::Picture);
}

void Dropdown::Describe(TypeOf<Dropdown>& type)
{
    type.Base<Selectable>();
    type.Field("Options", &Dropdown::Options);
    type.Field("Value", &Dropdown::_value).AtLeast(-1);
    type.Field("Caption", &Dropdown::Caption);
    type.Field("CaptionPicture", &Dropdown::CaptionPicture);
    type.Field("List", &Dropdown::List);
    type.Field("OnChanged", &Dropdown::OnChanged);
    type.Method("SetValue", &Dropdown::SetValue);
    type.Method("Hide", &Dropdown::Hide);
}

const DropdownOption* Dropdown::Chosen() const
{
    return _value >= 0 && _value < static_cast<int>(Options.size()) ? &Options[static_cast<size_t>(_value)] : nullptr;
}

void Dropdown::SetValue(int value)
{
    value = std::max(value, -1);
    if (!Options.empty())
        value = std::min(value, static_cast<int>(Options.size()) - 1);
    if (value == _value)
        return;
    _value = value;
    RefreshShownValue();
    CallAll(OnChanged, Node::Of(static_cast<int64_t>(value)));
    Changed(value);
}

void Dropdown::RefreshShownValue()
{
    const DropdownOption* chosen = Chosen();
    if (Caption)
        Caption->Text = chosen ? chosen->Text : "";
    if (CaptionPicture)
    {
        CaptionPicture->Sprite = chosen ? chosen->Picture : nullptr;
        CaptionPicture->SetEnabled(CaptionPicture->Sprite != nullptr);
    }
}

void Dropdown::Show()
{
    if (_open || !List || !IsInteractable())
        return;
    World& world = App::Current().World;
    Object& list = world.Instantiate(List->Self(), Placement(Self()));
    list.Name = "Dropdown List";
    Toggle* model = list.FindBelow<Toggle>(Look::Everywhere);
    if (!model)
    {
        list.DestroyNow();
        return;
    }
    _open = list;
    CanvasGroup* group = list.Find<CanvasGroup>();
    if (!group)
        group = &list.Add<CanvasGroup>();
    group->OnTop = true;
    group->Alpha = 0;
    list.SetActive(true);
    group->FadeTo(1, fadeSeconds);

    Object& backdrop = world.Create("Backdrop", &list);
    backdrop.MakeFirst();
    backdrop.Add<Rectangle>().SetSize({20000, 20000});
    backdrop.Add<LayoutSize>().Ignored = true;
    backdrop.Add<Image>().Tint = Colour::Clear();
    backdrop.Add<DropdownBackdrop>().Owner = this;

    Object* rows = model->Self().Parent();
    Object* toSelect = nullptr;
    Toggle* previous = nullptr;
    for (size_t i = 0; i < Options.size(); ++i)
    {
        Toggle& row = world.Instantiate(*model, Placement(*rows));
        row.Self().Name = Options[i].Text;
        row.SetOn(static_cast<int>(i) == _value);
        if (Label* label = row.Self().FindBelow<Label>(Look::Everywhere))
            label->Text = Options[i].Text;
        if (Object* picture = row.Self().FindNamed("Picture"))
        {
            picture->SetActive(Options[i].Picture != nullptr);
            if (Image* image = picture->Find<Image>())
                image->Sprite = Options[i].Picture;
        }
        row.Changed.Add({*this, [this, i](bool)
                         {
                             SetValue(static_cast<int>(i));
                             Hide();
                         }});
        // The focus stays among the rows, whatever is behind the list.
        row.Navigation = NavigationMode::Explicit;
        row.Above = previous;
        if (previous)
            previous->Below = row;
        previous = &row;
        row.Self().SetActive(true);
        if (row.IsOn() || !toSelect)
            toSelect = &row.Self();
    }
    model->Self().DestroyNow();

    // The list is as high as its rows, but at most as high as its template. It opens above the control if there is no
    // room below.
    Rectangle& frame = *list.Find<Rectangle>();
    const Rectangle* content = rows->Find<Rectangle>();
    const Rectangle* shown = rows->Parent() ? rows->Parent()->Find<Rectangle>() : nullptr;
    if (content && shown)
        frame.SetHeight(std::min(frame.Height(), frame.Height() - shown->Height() + content->PreferredHeight()));
    Rect place = frame.OnScreen();
    if (place.Y + place.Height > static_cast<float>(App::Current().Kept<Screen>().Height))
    {
        Vector2 gap = frame.AnchoredPosition();
        frame.SetAnchors({frame.AnchorMin().X, 1}, {frame.AnchorMax().X, 1});
        frame.SetPivot({frame.Pivot().X, 0});
        frame.SetAnchoredPosition({gap.X, -gap.Y});
    }
    if (ScrollView* scroll = list.FindBelow<ScrollView>(); scroll && toSelect && toSelect->Find<Rectangle>())
        scroll->Show(*toSelect->Find<Rectangle>());
    if (auto* interface = App::Current().Find<Interface>(); interface && toSelect)
        interface->Select(toSelect);
}

void Dropdown::Hide()
{
    if (!_open)
        return;
    Ref<Object> list = std::exchange(_open, nullptr);
    auto* interface = App::Current().Find<Interface>();
    if (interface && interface->Selected() && interface->Selected()->IsBelow(*list))
        interface->Select(Navigation == NavigationMode::None ? nullptr : &Self());
    if (!IsActiveAndEnabled())
        return list->Destroy();
    CanvasGroup& group = *list->Find<CanvasGroup>();
    group.TakesPointer = group.Interactable = false;
    group.FadeTo(0, fadeSeconds);
    Start(fadeAway(list));
}

Routine Dropdown::fadeAway(Ref<Object> list)
{
    co_await RealSeconds(fadeSeconds);
    if (list)
        list->Destroy();
}

void Dropdown::OnDisabled()
{
    Selectable::OnDisabled();
    for (Object* child : std::vector(Self().Children().begin(), Self().Children().end()))
        if (child->Name == "Dropdown List")
            child->Destroy();
    _open = nullptr;
}

void Dropdown::OnPointerClick(const PointerEvent& event)
{
    if (event.Button == 0)
        Show();
}

bool Dropdown::OnCancel()
{
    bool wasOpen = IsOpen();
    Hide();
    return wasOpen;
}

} // namespace tarnwick
