#pragma once
#include "core/foundation/Singleton.h"
#include "ui/mobile/ButtonState.h"

namespace tarnwick
{

class Canvas;
class JoystickLib;
struct Touch;

/// The on-screen controls as plain shared state: buttons and zones write it in the pointer events of a frame, and
/// whoever drives a robot reads it in OnFrame. Also knows which finger turns the view. The controls show while fingers
/// play, and not while a controller does; a touch brings them back.
class MobileCtrLib : public Singleton<MobileCtrLib>
{
public:
    ButtonState isAttack;
    ButtonState IsTAttack; ///< second attack
    ButtonState IsFAttack; ///< ability
    ButtonState isQuickMove;
    ButtonState isEmote;

    // Pressed, until the reader that acts on it clears it.
    bool isJump = false, isChangeWp = false, isNextAbility = false, isUse = false, isTs = false, isPause = false,
         isPlayerList = false;

    /// The layer of the controls; without one, that of its own object.
    Ref<Canvas> CtrUI;
    /// Buttons that only show at times: the transfer of the mind, using things, and the choice among several abilities.
    Ref<Object> TsBtn, EBtn, NextAbilityBtn;
    Ref<Object> SettingsUI;
    Ref<JoystickLib> Stick;
    /// Fire looks different in some countries.
    bool IsCN = false;
    /// What the card of the game that is being played is called.
    std::string NowMode;

    /// Fingers that went down on a control: they never turn the view.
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
    /// Where the thumb pushes, to the right and ahead: -1, 0 or 1 each.
    Vector2 Pushed() const;
    /// Fingers play now.
    bool IsShown() const { return _isShown; }
    /// And they have something to play: a robot, a ship or, for a spectator, the camera.
    bool AreButtonsShown() const;

    void ShowEBtn(bool s);
    void ShowNextAbilityBtn(bool s);
    /// For good: it is remembered across runs.
    void ShowTsBtn();
    /// Raises `isPause`, which GameUIRoot answers. A second press before that only takes the first back.
    void OnPauseClick();
    void OnShowSetting();
    /// Ends the session, and starts the program over.
    void GoMain();
    void OnEndGame();

    // The offer of so many skill points for a video; see RewardPrompt.
    void ShowAdInfo(int num);
    void WatchAdInfo();
    void CloseAdInfo();
    /// With a button when `a` is 1.
    void ShowMyMsg(const std::string& m, int a);

    /// The finger that may turn the view, or -1. It stays the same while it lies on the screen.
    int GetUsableTouch();
    /// Their numbers, in `m_Touches` of the scene's controls.
    static std::vector<int>& GetValuesFromTouches(const std::vector<Touch>& touches);

    void OnStarted() override;
    void OnFrame() override;

private:
    Routine startOver();

    bool _isShown = false;
};

} // namespace tarnwick
