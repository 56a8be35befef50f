#pragma once

// A way of fighting that a level allows its teams: one entity for each, which any number of teams may name. It keeps nothing of a
// run itself: how far each soldier has got stands in his own words for a team's element.

#include "Ai/Tovak_AI_MemoryRecord.h"
#include "Core/Mireo_HashedList.h"
#include "Entity/Mireo_ServerEntity.h"

#include <vector>

class Tovak_ServerEntity_BadGuy;

// Those whom a team leads at the moment, and how things stand with them. Whenever a manoeuvre gets it, they all exist.
class Tovak_AI_Squad
{
public:
    void Add( uint32_t uGuid ); // nothing when it is full, or holds him
    void Remove( int iElement );
    int GetSize() const { return m_iSize; }
    Tovak_ServerEntity_BadGuy* Find( int iElement ) const;

    Tovak_AI_MemoryRecord m_xTarget; // the latest that any of them knows
    bool m_bTargetInSight = false;
    float m_fRange = 0.0f;    // metres from the nearest of them to the enemy
    bool m_bBattered = false; // half of the team are out of action

private:
    uint32_t m_auGuids[12] = {};
    int m_iSize = 0;
};

class Tovak_AI_Team_Manoeuvre : public Mireo_ServerEntity
{
public:
    ~Tovak_AI_Team_Manoeuvre() override;

    static inline Mireo_HashedList<Tovak_AI_Team_Manoeuvre, 8> s_xManoeuvreList;
    static Tovak_AI_Team_Manoeuvre* FindByGuid( uint32_t uGuid ) { return s_xManoeuvreList.FindObject( uGuid ); }

    bool Suits( const Tovak_AI_Squad& xSquad ) const;
    void Start( const Tovak_AI_Squad& xSquad );    // locks them
    bool Continue( const Tovak_AI_Squad& xSquad ); // false when it is over

    static bool HasLetFight( const Tovak_ServerEntity_BadGuy& xElement ); // its order has been carried out

    // With a radius above 0 it is for an enemy within that of the place; to regroup, the place is where they meet.
    Mireo_Vector_3 m_xPosition = {};
    float m_fRadius = 0.0f;

    // Waypoints, for those who advance or rush: each takes the next route. Without any they find their own way.
    std::vector<std::vector<int16_t>> m_aasRoutes;

protected:
    // What an element is doing: his m_iElementStep. From STEP_FIRING on he is alerted, and fights by himself.
    enum Step : int32_t
    {
        STEP_NEW,
        STEP_MOVING,
        STEP_FIRING,
        STEP_DONE
    };

    Tovak_AI_Team_Manoeuvre( uint32_t uGuid, uint16_t usClassification );

    virtual bool IsCalledFor( const Tovak_AI_Squad& xSquad ) const = 0;
    virtual void LeadElement( const Tovak_AI_Squad& xSquad, int iElement ) = 0;

    // The parts that they are made of. Each takes an element from STEP_NEW to STEP_DONE.
    void LeadToFire( const Tovak_AI_Squad& xSquad, int iElement ) const;
    void LeadToRush( const Tovak_AI_Squad& xSquad, int iElement, bool bFromTheSide ) const;

    static void PrepareOrder( const Tovak_AI_Squad& xSquad, Tovak_ServerEntity_BadGuy& xElement );
    static void LetFight( Tovak_ServerEntity_BadGuy& xElement, Step eStep = STEP_FIRING );
    static bool HasArrived( const Tovak_ServerEntity_BadGuy& xElement ); // or has given up
    static bool HasFiredEnough( Tovak_ServerEntity_BadGuy& xElement );
    std::span<const int16_t> GetRoute( int iElement ) const; // empty without one that the level's waypoints hold

private:
    void Fields( Mireo_RecordCursor& xRecord ) override;
};

// All take cover, and fire: when the enemy is near, or in sight.
class Tovak_AI_Team_Manoeuvre_Fire final : public Tovak_AI_Team_Manoeuvre
{
public:
    explicit Tovak_AI_Team_Manoeuvre_Fire( uint32_t uGuid );

private:
    bool IsCalledFor( const Tovak_AI_Squad& xSquad ) const override;
    void LeadElement( const Tovak_AI_Squad& xSquad, int iElement ) override { LeadToFire( xSquad, iElement ); }
};

// One half runs a bound nearer while the other fires, in turn: when the enemy is far.
class Tovak_AI_Team_Manoeuvre_Advance final : public Tovak_AI_Team_Manoeuvre
{
public:
    explicit Tovak_AI_Team_Manoeuvre_Advance( uint32_t uGuid );

private:
    bool IsCalledFor( const Tovak_AI_Squad& xSquad ) const override;
    void LeadElement( const Tovak_AI_Squad& xSquad, int iElement ) override;
    void Bound( const Tovak_AI_Squad& xSquad, int iElement ) const;
};

// All run to where the enemy was: when they have lost him, and are three or more.
class Tovak_AI_Team_Manoeuvre_Rush final : public Tovak_AI_Team_Manoeuvre
{
public:
    explicit Tovak_AI_Team_Manoeuvre_Rush( uint32_t uGuid );

private:
    bool IsCalledFor( const Tovak_AI_Squad& xSquad ) const override;
    void LeadElement( const Tovak_AI_Squad& xSquad, int iElement ) override { LeadToRush( xSquad, iElement, false ); }
};

// One half fires while the other runs round the enemy's side: when he has just gone into cover.
class Tovak_AI_Team_Manoeuvre_Rush_Fire final : public Tovak_AI_Team_Manoeuvre
{
public:
    explicit Tovak_AI_Team_Manoeuvre_Rush_Fire( uint32_t uGuid );

private:
    bool IsCalledFor( const Tovak_AI_Squad& xSquad ) const override;
    void LeadElement( const Tovak_AI_Squad& xSquad, int iElement ) override;
};

// Those who are left draw together, at the manoeuvre's place if it has one: when half have fallen.
class Tovak_AI_Team_Manoeuvre_Regroup final : public Tovak_AI_Team_Manoeuvre
{
public:
    explicit Tovak_AI_Team_Manoeuvre_Regroup( uint32_t uGuid );

private:
    bool IsCalledFor( const Tovak_AI_Squad& xSquad ) const override { return xSquad.m_bBattered; }
    void LeadElement( const Tovak_AI_Squad& xSquad, int iElement ) override;
    Mireo_Vector_3 FindMeetingPlace( const Tovak_AI_Squad& xSquad ) const;
};
