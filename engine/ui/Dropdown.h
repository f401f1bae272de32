#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/world/BoundCall.h"
#include <any>

namespace tarnwick
{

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
    /// The list as it is to look, inactive. Below it, a Toggle is the model of one row: its Label and an Image named
    /// "Picture" show the option.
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
    /// After options were changed: shows the chosen one's text again.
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
    void choose(int index);
    int _value = 0;
    Ref<Object> _open, _blocker;
};

} // namespace tarnwick
