#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/world/BoundCall.h"
#include <any>

namespace tarnwick
{

/// One line of a drop-down list.
struct DropdownOption
{
    std::string Text;
    std::shared_ptr<Sprite> Picture;
    /// Whatever its owner wants to find again.
    std::any Data;

    static void Describe(TypeOf<DropdownOption>& type);
};

/// One of several options, chosen from a list that opens. The open list is a child object named "Dropdown List".
class Dropdown final : public Selectable
{
public:
    std::vector<DropdownOption> Options;
    /// Show the chosen option.
    Ref<Label> Caption;
    Ref<Image> CaptionPicture;
    /// The list as it is to look, inactive, below this object. The first Toggle below it is the model of a row: its
    /// Label and an Image named "Picture" show the option. Rows become children of the model's parent.
    Ref<Rectangle> List;
    std::vector<BoundCall> OnChanged;
    Signal<int> Changed;

    static void Describe(TypeOf<Dropdown>& type);

    /// -1 for none. It may be set before the options are, and is kept as it is then.
    int Value() const { return _value; }
    /// Raises the change event, inside the call, when it differs.
    void SetValue(int value);
    /// The chosen option, or null.
    const DropdownOption* Chosen() const;
    /// After the options were changed.
    void RefreshShownValue();

    bool IsOpen() const { return _open; }
    void Show();
    void Hide();

    void OnStarted() override { RefreshShownValue(); }
    void OnDisabled() override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override { Show(); }
    bool OnCancel() override;

private:
    Routine fadeAway(Ref<Object> list);
    int _value = 0;
    Ref<Object> _open;
};

} // namespace tarnwick
