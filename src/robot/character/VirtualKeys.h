#pragma once

namespace tarnwick
{

/// Keys that a robot reacts to once.
struct OneShotKeys
{
    bool _jumpKeyDown = false;
    bool _attackKeyDown = false, _attackKeyUp = false;
    bool _secondAttackKeyDown = false, _secondAttackKeyUp = false;
    bool _jetpackKeyTapped = false;
    bool _isUseKeyDown = false;
    bool _isUseAbilityKeyDown = false, _isNextAbilityKeyDown = false;
    bool _isNextWeaponKeyDown = false;
    bool _isTransferConciousnessKeyDown = false;
    bool _isWeapon1Down = false, _isWeapon2Down = false, _isWeapon3Down = false, _isWeapon4Down = false,
         _isWeapon5Down = false;
    bool _isResetLookKeyDown = false;
    bool _attackShipLaserDown = false, _attackShipLaserUp = false;
    bool _attackShipRocketDown = false, _attackShipRocketUp = false;
};

/// Look input, which adds up until the robot turns.
struct LookMovement
{
    float _verticalCursorMovement = 0, _horizontalCursorMovement = 0;
};

/// Keys that keep their state until the driver changes them or lets go of the robot.
struct HeldKeys
{
    /// -1 is backwards or left, 1 is forwards or right.
    float _verticalMovement = 0, _horizontalMovement = 0;
    bool _attackKeyHeld = false, _secondAttackKeyHeld = false;
    bool _jetpackKeyDown = false;
    bool _isUseAbilityKeyHeld = false;
    bool _IsEmoteKeyHeld = false;
    bool _isShipRollRightHeld = false, _isShipRollLeftHeld = false;
    bool _attackShipLaserHold = false, _attackShipRocketHold = false;
};

/// The virtual keys of a robot. The struct that contains a key determines when it is released. There is no other list
/// of keys.
struct VirtualKeys : OneShotKeys, LookMovement, HeldKeys
{
    // Only the driver changes these.
    bool _upKeyDown = false, _downKeyDown = false, _leftKeyDown = false, _rightKeyDown = false;
    float _scrollWheelDelta = 0;

    void ClearOneShotKeys() { static_cast<OneShotKeys&>(*this) = {}; }
    void ClearLookMovement() { static_cast<LookMovement&>(*this) = {}; }
    void ClearHeldKeys() { static_cast<HeldKeys&>(*this) = {}; }
    /// Call this when a command has read the keys.
    void ClearSeenKeys()
    {
        ClearOneShotKeys();
        ClearLookMovement();
    }
};

} // namespace tarnwick
