#pragma once
#include "core/foundation/Singleton.h"
#include "ui/mobile/ButtonState.h"

namespace tarnwick
{

class Canvas;
class JoystickLib;
struct Touch;

/// The on-screen controls as plain shared state. Buttons and zones write it in pointer events, and the code that
/// controls a robot reads it in OnFrame. It also knows which finger turns the view. The controls are visible during
/// touch play, and hidden while a controller is used; a touch brings them back.
class MobileCtrLib : public Singleton<MobileCtrLib>
{
public:
    ButtonState isAttack;
    ButtonState IsTAttack; ///< second attack
    ButtonState IsFAttack; ///< ability
    ButtonState isQuickMove;
    ButtonState isEmote;

    // Set by a press, and cleared by the code that acts on it.
    bool isJump = false, isChangeWp = false, isNextAbility = false, isUse = false, isTs = false, isPause = false,
         isPlayerList = false;

    /// The canvas of the controls. If null, the canvas on this object is used.
    Ref<Canvas> CtrUI;
    /// Buttons that are shown only at times: for consciousness transfer, and for using objects.
    Ref<Object> TsBtn, EBtn;
    Ref<Object> SettingsUI;
    Ref<JoystickLib> Stick;
    /// Fire looks different in some countries.
    bool IsCN = false;
    /// Name on the card of the current game mode.
    std::string NowMode;

    /// Fingers that touched down on a control. They never turn the view.
    std::vector<int> ActiveIgnoreTouches;
    std::vector<int> m_Touches;
    /// The finger that turns the view, or -1.
    int m_Touch = -1;

    static void Describe(TypeOf<MobileCtrLib>& type);

    // Held buttons report ButtonState::Pressed and ButtonState::Released.
    void OnAttack(int s) { isAttack = s; }
    void OnTAttack(int t) { IsTAttack = t; }
    void OnFAttack(int s) { IsFAttack = s; }
    void OnQuickMove(int s) { isQuickMove = s; }
    void OnEmote(int s) { isEmote = s; }
    void OnJump() { isJump = true; }
    void OnChangeWp() { isChangeWp = true; }
    void OnNextAbility() { isNextAbility = true; }
    void OnUseE() { isUse = true; }
    void OnTs() { isTs = true; }
    void OnPlayerList() { isPlayerList = true; }
    /// The ButtonState of the button that can be held for an action of data/input/Controls.json.
    int StateOf(std::string_view action) const;
    /// The direction of the joystick: right and forward are positive, and each axis is -1, 0 or 1.
    Vector2 Pushed() const;
    /// One axis of it, by the name of its action.
    float Pushed(std::string_view action) const;
    /// True during touch play.
    bool IsShown() const { return _isShown; }
    /// True if, in addition, there is something to control: a robot, a ship or, for spectators, the camera.
    bool AreButtonsShown() const;

    /// Shows the use button until each call with `true` has been followed by one with `false`.
    void ShowEBtn(bool s);
    bool IsAnythingToUse() const { return _thingsToUse > 0; }
    /// Shows the button permanently, including in later runs.
    void ShowTsBtn();
    /// Toggles `isPause`, which GameUIRoot handles. A second press before that cancels the first.
    void OnPauseClick();
    void OnShowSetting();
    /// Leaves the session and returns to the loader scene.
    void GoMain();
    void OnEndGame();

    // Offers `num` skill points for watching a video; see RewardPrompt.
    void ShowAdInfo(int num);
    void WatchAdInfo();
    void CloseAdInfo();
    /// The message has a button if `a` is 1.
    void ShowMyMsg(const std::string& m, int a);

    /// The finger that may turn the view, or -1. It stays the same until that finger is lifted.
    int GetUsableTouch();
    /// Returns the ids of the fingers. The result is stored in `m_Touches` of the scene's controls.
    static std::vector<int>& GetValuesFromTouches(const std::vector<Touch>& touches);

    void OnStarted() override;
    void OnFrame() override;

private:
    Routine startOver();

    bool _isShown = false;
    int _thingsToUse = 0;
};

} // namespace tarnwick
