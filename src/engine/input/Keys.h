#pragma once
#include "engine/describe/EnumNames.h"
#include <map>

namespace tarnwick
{

/// Keys are named after what is printed on them; only Backquote is always the key above Tab. The numbers are used in
/// stored mappings and in the tables of key pictures.
enum class Key : int16_t
{
    None = 0,
    Backspace = 8,
    Tab = 9,
    Return = 13,
    Escape = 27,
    Space = 32,
    Quote = 39,
    Comma = 44,
    Minus = 45,
    Period = 46,
    Slash = 47,
    // clang-format off
    Digit0 = 48, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    // clang-format on
    Semicolon = 59,
    Less = 60,
    Equals = 61,
    LeftBracket = 91,
    Backslash = 92,
    RightBracket = 93,
    Backquote = 96,
    // clang-format off
    A = 97, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    // clang-format on
    Delete = 127,
    CapsLock = 185,
    // clang-format off
    F1 = 186, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    PrintScreen = 198, ScrollLock, Pause, Insert, Home, PageUp,
    End = 205, PageDown, Right, Left, Down, Up,
    NumLock = 211, PadDivide, PadMultiply, PadMinus, PadPlus, PadEnter,
    Pad1 = 217, Pad2, Pad3, Pad4, Pad5, Pad6, Pad7, Pad8, Pad9, Pad0, PadPeriod,
    LeftControl = 352, LeftShift, LeftAlt, LeftCommand, RightControl, RightShift, RightAlt, RightCommand,
    // clang-format on
    Back = 398, ///< the back button of a phone
};

template <>
struct EnumRange<Key>
{
    static constexpr int Lowest = 0, Highest = 400;
};

/// Letters that American keyboards lack, such as Ö, have keys of their own, after the named ones.
constexpr char32_t LastLetter = 0x2AF;
constexpr int KeyCount = EnumRange<Key>::Highest + static_cast<int>(LastLetter) + 1;
/// Accepts small and capital letters from beyond ASCII, up to LastLetter.
Key KeyWith(char32_t letter);

/// Where a keyboard differs from American ones: the key in the place of each of their letters, digits and signs that is
/// elsewhere.
using KeyboardLayout = std::map<Key, Key>;

/// Turns "LeftShift" into "Left Shift".
std::string Spaced(std::string_view name);
/// Returns "Left Shift", "7", "W", "Ö". Each key has a unique label.
std::string KeyLabel(Key key);

} // namespace tarnwick
