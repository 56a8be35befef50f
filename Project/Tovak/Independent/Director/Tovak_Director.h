#pragma once

// A director belongs to an entity (a body, a charge, a wire, a vehicle) and leads the humans who attach themselves to it: it
// hands out puppet instructions, and the human carries them out and reports back. Server only.
//
// It keeps a small state for each of them, and writes a state's instructions once, when the state is entered: the human clears
// their flags as he gets on. It knows everybody by GUID, for anybody may vanish.

#include "Core/Mireo_Types.h"

class Mireo_RecordCursor;
class Tovak_ServerEntity_Human;
struct Mireo_Vector_3;
struct PuppetStruct;
enum Tovak_Action_Type : uint8_t;

class Tovak_Director
{
public:
    // ---- Life ----

    Tovak_Director( const Tovak_Director& ) = delete;
    Tovak_Director& operator=( const Tovak_Director& ) = delete;
    virtual ~Tovak_Director();

    // Its part of the owner's record: a version, a size, and its StateFields. A part of another version is reported and stepped
    // over.
    void Fields( Mireo_RecordCursor& xRecord );

    // An actor's puppet instructions, as a part of his record.
    static void InitActorLink( PuppetStruct& xLink );
    static void ActorLinkFields( Mireo_RecordCursor& xRecord, PuppetStruct& xLink );

    // ---- Frame ----

    static void UpdateAll(); // Process of every director, before the entities

    virtual void GetPuppetInstructions( Tovak_ServerEntity_Human& xHuman, PuppetStruct& xInstructions ) = 0;
    virtual void OnPuppetInstructionsDone( uint32_t uGuid ) = 0; // again in every frame, until he is given new ones

    // ---- Events ----

    // The argument is the director's own: 1 for a key that is held, a seat for a vehicle.
    virtual bool RequestAttach( uint32_t uGuid, int iArgument ) = 0;
    virtual bool RequestDetach( uint32_t uGuid, int iArgument ) = 0; // true: he will be released, if not at once

    virtual void OnActorHurt( uint32_t uGuid ) = 0; // so badly that he is down
    virtual void OnActorKilled( uint32_t uGuid ) = 0;
    virtual void OnActorInactive( uint32_t uGuid ) { OnActorKilled( uGuid ); }

    // ---- Questions ----

    virtual Tovak_Action_Type GetAction( bool bAskerIsFree ) const = 0; // free: not attached to any director
    virtual bool IsInReachOf( const Tovak_ServerEntity_Human& /*xAsker*/ ) const { return true; } // of one who stands beside it
    virtual bool IsBusy() const = 0;
    virtual bool IsVehicleDirector() const { return false; }
    uint32_t GetOwnerGuid() const { return m_uOwnerGuid; }

protected:
    explicit Tovak_Director( uint32_t uOwnerGuid );

    virtual void Process() {}

    // What it is in the middle of. One that is never saved so has none.
    virtual void StateFields( Mireo_RecordCursor& /*xRecord*/ ) {}

    // Where he is to stand, and which way he is to look there. On his way a soldier looks where he goes, so SteerApproach must
    // see his instructions in every frame; it leaves all others alone.
    static PuppetStruct MakeApproach( const Mireo_Vector_3& xPlace, const Mireo_Vector_3& xFacing, uint32_t uMoreFlags );
    static void SteerApproach( const Tovak_ServerEntity_Human& xHuman, PuppetStruct& xInstructions );

    uint32_t m_uOwnerGuid;
};
