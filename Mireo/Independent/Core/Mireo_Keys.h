#pragma once

// The numbers by which keys, buttons and axes are known. Profiles store them, so they never change.
// A key that gives a character without modifiers has that character as its slot, letters in lower case: 'w', '1', ','.

enum Mireo_KeySlot : int
{
    MireoKey_None = 0,
    MireoKey_Backspace = 8,
    MireoKey_Tab = 9,
    MireoKey_Enter = 13, // the keypad's too
    MireoKey_Escape = 27,
    MireoKey_Space = 32,
    MireoKey_LastCharacter = 255,

    MireoKey_Clear = 268, // keypad 5 without Num Lock
    MireoKey_Shift = 272, // these three stand for either side
    MireoKey_Control = 273,
    MireoKey_Alt = 274,
    MireoKey_Pause = 275,
    MireoKey_CapsLock = 276,
    MireoKey_PageUp = 289,
    MireoKey_PageDown = 290,
    MireoKey_End = 291,
    MireoKey_Home = 292,
    MireoKey_Left = 293,
    MireoKey_Up = 294,
    MireoKey_Right = 295,
    MireoKey_Down = 296,
    MireoKey_Print = 300,
    MireoKey_Insert = 301,
    MireoKey_Delete = 302,
    MireoKey_LeftSystem = 347,
    MireoKey_RightSystem = 348,
    MireoKey_Menu = 349,

    MireoKey_Keypad0 = 352, // the digits follow in order
    MireoKey_Keypad9 = 361,
    MireoKey_KeypadMultiply = 362,
    MireoKey_KeypadPlus = 363,
    MireoKey_KeypadMinus = 365,
    MireoKey_KeypadPoint = 366,
    MireoKey_KeypadDivide = 367,

    MireoKey_F1 = 368,
    MireoKey_F2,
    MireoKey_F3,
    MireoKey_F4,
    MireoKey_F5,
    MireoKey_F6,
    MireoKey_F7,
    MireoKey_F8,
    MireoKey_F9,
    MireoKey_F10,
    MireoKey_F11,
    MireoKey_F12,
    MireoKey_F13, // and so on up to F24
    MireoKey_F24 = 391,
    MireoKey_NumLock = 400,
    MireoKey_ScrollLock = 401,

    MireoKey_LeftShift = 416,  // set by both Shift keys
    MireoKey_RightShift = 417, // has a name in the key configuration, but no key sets it
    MireoKey_LeftAlt = 418,
    MireoKey_RightAlt = 419,
    MireoKey_LeftControl = 420,
    MireoKey_RightControl = 421,

    MireoKey_MouseLeft = 425,
    MireoKey_MouseRight = 426,
    MireoKey_MouseMiddle = 427,
    MireoKey_MouseSide = 428,
    MireoKey_WheelForward = 430, // down for the one frame after the turn
    MireoKey_WheelBackward = 431,

    MireoKey_ControllerButton1 = 449, // the others follow in order
    MireoKey_ControllerButton16 = 464,

    MireoKey_Count = 533
};

enum Mireo_InputAxis : int
{
    MireoAxis_None = 0,
    MireoAxis_MouseX = 1, // 512 counts a second give 1; positive to the right
    MireoAxis_MouseY = 2, // positive towards the player

    MireoAxis_ControllerX = 3, // the controller's axes run from -1 to 1
    MireoAxis_ControllerY = 4,
    MireoAxis_ControllerSlider1 = 5,
    MireoAxis_ControllerSlider2 = 6,
    MireoAxis_ControllerZ = 23,
    MireoAxis_ControllerRotationX = 24,
    MireoAxis_ControllerRotationY = 25,
    MireoAxis_ControllerRotationZ = 26,

    MireoAxis_Count = 39
};
