#pragma once

// Which of his weapons a soldier takes in hand, and when he reloads.

class Tovak_AI_System;

class Tovak_AI_WeaponSelection
{
public:
    explicit Tovak_AI_WeaponSelection( Tovak_AI_System& xSystem ) : m_xSystem( xSystem ) {}

    void Update();
    void ChooseWeapon(); // again, for his items have changed

    bool HasVantarRifle() const;  // he carries a rifle with a scope
    bool IsFiringAllowed() const; // he has a weapon, and ammunition for it

private:
    Tovak_AI_System& m_xSystem;
};
