#pragma once

// A vehicle or a gun mount, put together from the workbench's parts. What moves hangs on a joint, and a joint's role says what
// the animations do with it: so a model needs none of its own. Centimetres, heights upwards, all in the model's own axes; it
// stands on the ground and looks along z.

#include "Animation/Tovak_Vehicle_Type.h"
#include "People/Content_Skeleton.h"
#include "People/Content_Workbench.h"

#include <set>

class Mireo_ChunkWriter;

namespace Content_Vehicles
{
using namespace Content_People;

enum Role
{
    FIXED,
    BURNS, // cloth, of which nothing is left on a wreck
    BODY,  // on its springs: it rides, rocks and sags
    TANKS_BODY,
    STEERS,
    ROLLS,
    ROLLS_LEFT, // with that track
    ROLLS_RIGHT,
    TURRET,
    BARREL,
    GUN_TURNS, // 90 degrees to each side
    GUN_PITCHES,
    RECOILS,
    ROTOR,
    HATCH,
    TAILGATE,
    LEFT_DOOR,
    RIGHT_DOOR
};

class Model
{
public:
    static constexpr int ROOT = 0, CHASSIS = 1, HULL = 2; // every model's first joints

    // The sizes of the parts that can be shot, which are models of their own.
    float m_fWheelRadius = 45, m_fWheelWidth = 26;
    float m_fTrackLength = 0, m_fTrackHeight = 0, m_fTrackWidth = 0;

    // TOVAK_VEHICLE_NULL: the mount of a gun nest.
    Model( Tovak_Vehicle_Type eType, Stuff ePaint );

    int Joint( Role eRole, int iParent, const Mireo_Vector_3& xAt );
    Model& Add( int iJoint, const Thing& xPart );
    Model& AddPair( int iJoint, const Thing& xRightPart );                      // and its mirror image
    Model& Solid( const Mireo_Vector_3& xCentre, const Mireo_Vector_3& xSize ); // what people walk against
    Model& Mark( const char* szName, int iJoint, const Mireo_Vector_3& xAt, const Mireo_Quat& xTurn = MIREO_IDENTITY_QUAT );

    Model& Wheel( const char* szMarker, float fRight, float fForward, bool bSteers = false );
    Model& Axle( const char* szMarkerStem, float fHalfTrack, float fForward, bool bSteers = false ); // "l" and "r" are appended
    Model& Tracks( float fHalfTrack, float fForward, int iRoadWheels );
    Model& Seat( int iSeat, const Mireo_Vector_3& xFloor, const Mireo_Vector_3& xDoor, float fYaw = 0 );
    Model& Fumes( const Mireo_Vector_3& xEngine, const Mireo_Vector_3& xExhaust, float fHalfTrack, float fRear );

    std::vector<uint8_t> MakeFile() const; // with its wrecks, parts and animations
    Tovak_Vehicle_Type GetType() const { return m_eType; }

    // In metres from the middle of the vehicle, on the ground: a seat, and the place from which one climbs into it.
    Mireo_BonePose GetSeat( int iSeat ) const;
    Mireo_Vector_3 GetDoor( int iSeat ) const;

private:
    struct Bone
    {
        Role m_eRole;
        int m_iParent;
        Mireo_Vector_3 m_xAt; // metres
        Content_Mesh m_xMesh = {};
    };

    struct Marker
    {
        std::string m_xName;
        int m_iBone;
        Mireo_BonePose m_xPlace;
    };

    Model MakeWreck() const;
    void WriteSkin( Mireo_ChunkWriter& xFile, const char* szName, int iMaterial, std::set<std::string>& xFarLevels ) const;
    void WriteAnimation( Mireo_ChunkWriter& xFile, const char* szName, int eState ) const;
    void WriteParts( Mireo_ChunkWriter& xFile ) const;
    Content_Mesh MakePart( int iHitId, bool bBroken ) const;
    Mireo_Vector_3 GetOffset( const Bone& xBone ) const;
    Mireo_BonePose GetPlace( const char* szMarker ) const;

    Tovak_Vehicle_Type m_eType;
    Stuff m_ePaint;
    std::vector<Bone> m_axBones;
    std::vector<Marker> m_axMarkers;
    Content_Mesh m_xSolid;
};

inline constexpr char PLATES_TEXTURE[] = "\\objects\\plates.dds"; // laid out as the things' texture
inline constexpr char BURNT_TEXTURE[] = "\\objects\\burnt.dds";
inline constexpr char TRACK_TEXTURE[] = "\\objects\\track.dds";

// How a joint of that role is moved from its rest at that time of a state's animation; nothing when it is left alone.
std::optional<Mireo_BonePose> GetMotion( int eState, Role eRole, float fTime );
float GetSeconds( int eState );
}
