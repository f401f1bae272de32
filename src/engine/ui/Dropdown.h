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
    /// Free for the owner's use.
    std::any Data;

    static void Describe(TypeOf<DropdownOption>& type);
};

/// Lets the player choose one of several options from a list that opens. The open list is a child object named
/// "Dropdown List".
class Dropdown final : public Selectable
{
public:
    std::vector<DropdownOption> Options;
    /// Show the chosen option.
    Ref<Label> Caption;
    Ref<Image> CaptionPicture;
    /// The template of the open list: an inactive object below this one. The first Toggle below it is the template of a
    /// row; its Label and an Image named "Picture" show the option. Rows become children of the template row's parent.
    Ref<Rectangle> List;
    std::vector<BoundCall> OnChanged;
    Signal<int> Changed;

    static void Describe(TypeOf<Dropdown>& type);

    /// The index of the chosen option, or -1. It may be set before the options are filled in; it is then kept
    /// unchanged.
    int Value() const { return _value; }
    /// Raises the change event before it returns, if the value differs.
    void SetValue(int value);
    /// The chosen option, or null.
    const DropdownOption* Chosen() const;
    /// Call this after changing the options.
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
