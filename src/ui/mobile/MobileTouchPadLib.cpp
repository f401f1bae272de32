/*
 * Reads the movement of the one finger that MobileCtrLib lets turn the view, and keeps the list of
 * those that may not. A finger joins the list when it touches down on a control and leaves it when
 * lifted. The two small components at the end ask the same controls to show their extra buttons.
 */
#include "ui/mobile/MobileTouchPadLib.h"
#include "engine/input/Input.h"
#include "ui/mobile/MobileCtrLib.h"

namespace tarnwick
{

Vector2 MobileTouchPadLib::movement() const
{
    MobileCtrLib* controls = MobileCtrLib::Instance();
    const int finger = controls ? controls->GetUsableTouch() : -1;
    for (const Touch& touch : App::Current().Get<Input>().Touches())
        if (touch.Finger == finger && touch.Phase == TouchPhase::Moved)
        {
            // Each axis has its own threshold: a movement of (0.1, -3) becomes (0, 3).
            auto steady = [](float pixels) { return std::abs(pixels) <= 0.2f ? 0 : pixels; };
            return {steady(touch.Movement.X), steady(-touch.Movement.Y)};
        }
    return {};
}

void MobileTouchBloquer::OnPointerDown(const PointerEvent& event)
{
    MobileCtrLib* controls = MobileCtrLib::Instance();
    if (!controls)
        return;
    std::vector<int>& ignored = controls->ActiveIgnoreTouches;
    if (std::find(ignored.begin(), ignored.end(), event.Pointer) == ignored.end())
        ignored.push_back(event.Pointer);
}

void MobileTouchBloquer::OnPointerUp(const PointerEvent& event)
{
    if (MobileCtrLib* controls = MobileCtrLib::Instance())
        std::erase(controls->ActiveIgnoreTouches, event.Pointer);
}

void ShowEBtn::OnEnabled()
{
    if (MobileCtrLib* controls = MobileCtrLib::Instance())
        controls->ShowEBtn(true);
}

void ShowEBtn::OnDisabled()
{
    // Balances the call in OnEnabled, because the controls count: with two such objects active,
    // the button goes after the second `false`.
    if (MobileCtrLib* controls = MobileCtrLib::Instance())
        controls->ShowEBtn(false);
}

void ShowTsBtn::OnEnabled()
{
    if (MobileCtrLib* controls = MobileCtrLib::Instance())
        controls->ShowTsBtn();
}

} // namespace tarnwick
