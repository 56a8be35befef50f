#pragma once

// What lies on the disc at the bottom left. Up on it is where the player looks.

#include "Hud/Tovak_HUD_RotatedItem.h"

class Tovak_Mission_Goal;

class Tovak_HUD_CompassRose final : public Tovak_HUD_RotatedItem
{
public:
    void Update() override;

protected:
    void DrawQuad() override;
};

// The time that is left, or without a limit the time played.
class Tovak_HUD_Clock final : public Tovak_HUD_Item
{
public:
    void Update() override;

    // Its children.
    Tovak_HUD_RotatedItem* m_pxSeconds = nullptr;
    Tovak_HUD_RotatedItem* m_pxMinutes = nullptr;
    Tovak_HUD_RotatedItem* m_pxHours = nullptr;
};

class Tovak_HUD_HealthBar final : public Tovak_HUD_Item
{
protected:
    void DrawQuad() override;
};

// From where he has been hit, or nearly so.
class Tovak_HUD_DirectionMarkers final : public Tovak_HUD_RotatedItem
{
public:
    explicit Tovak_HUD_DirectionMarkers( bool bNearMisses )
        : Tovak_HUD_RotatedItem( { 0.0f, 0.0f } ), m_bNearMisses( bNearMisses )
    {
    }

    bool IsVisible() const override;

protected:
    void DrawQuad() override;

private:
    const bool m_bNearMisses;
};

// In a mission the first points to the next objective, the second to the next secondary one. In a match the mode says where.
class Tovak_HUD_ObjectivePointer final : public Tovak_HUD_RotatedItem
{
public:
    explicit Tovak_HUD_ObjectivePointer( bool bSecond ) : Tovak_HUD_RotatedItem( { 0.5f, 2.1944444f } ), m_bSecond( bSecond ) {}

    void Update() override;
    bool IsVisible() const override { return m_bVisible; }

private:
    void PointToTarget();
    void PointToObjective();
    const Tovak_Mission_Goal* ChooseObjective() const;
    void PointTo( const Mireo_Vector_3& xPosition );

    const bool m_bSecond;
    bool m_bVisible = false;
    float m_fBlinkTimer = 0.0f; // seconds
};
