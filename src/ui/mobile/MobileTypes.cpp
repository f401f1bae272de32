/*
 * Registers the component types behind the touch controls, the ad manager and the reward prompt in
 * the given `Types`, in two calls whose lists together make up all that the function adds.
 */
#include "ui/mobile/MobileTypes.h"
#include "ui/mobile/FireButtonBehaviour.h"
#include "ui/mobile/JoystickLib.h"
#include "ui/mobile/MobileAdManagerLib.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/mobile/MobileJoystickOld.h"
#include "ui/mobile/MobileTouchPadLib.h"
#include "ui/mobile/RewardPrompt.h"
#include "ui/mobile/TouchButton.h"
#include "ui/mobile/UsefulTouchControls.h"

namespace tarnwick
{

void AddMobileTypes(Types& types)
{
    types.Add<BtnJoystick, FireButtonBehaviour, IsEnterLib, JoystickLib, MakesRoomForThumbs, MobileAdManagerLib,
              MobileCtrLib, MobileJoystickOld, MobileTouchBloquer, MobileTouchPadLib, UsefulTouchControls, ShowEBtn,
              ShowTsBtn, TouchButton>();
    types.Add<Fad, Iad, RewardPrompt>();
}

} // namespace tarnwick
