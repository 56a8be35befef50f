#pragma once

// All entities at once: their GUIDs, the lists that find them, the delivery of messages, and the passes of a frame.
//
// In a frame the game calls Update and RenderAll, and the network RunScheduler. Reset deletes every entity. What only the game
// knows comes through Mireo_ProjectEntityHooks. Main thread only.

#include "Core/Mireo_HashedList.h"
#include "Entity/Mireo_ClientEntity.h"
#include "Entity/Mireo_RecentGuids.h"
#include "Entity/Mireo_ServerEntity.h"

class Mireo_Entity_Renderable;
struct Mireo_LOS_InputData;
struct Mireo_LOS_OutputData;

// Any of them may be null. True means that the game has dealt with the call.
struct Mireo_ProjectEntityHooks
{
    // A message has come for a client half that this machine doesn't have. Its GUID is pending.
    bool ( *m_pfnCreateClientEntity )( const Mireo_Message* pxMessage ) = nullptr;
    bool ( *m_pfnRegisterUpdateMessage )( uint16_t usMsgID, uint16_t usClassification ) = nullptr;
    float ( *m_pfnGetHeartbeatOverride )( uint16_t usMsgID, uint16_t usClassification ) = nullptr; // 0: none

    // A record of a class that is not the engine's, and whether machines that are no server build such records too.
    bool ( *m_pfnCreateEntity )( uint32_t uGuid, uint16_t usClassification, Mireo_RecordCursor xRecord ) = nullptr;
    bool ( *m_pfnGetCreateFlags )( uint16_t usClassification ) = nullptr;
};

class Mireo_Entity_System
{
public:
    // ---- Life ----

    static void Initialise();
    static void Shutdown();
    static void Reset(); // leaves the counters of the tools' GUIDs, for a save is loaded into the same level
    static void ResetToolsGuidCounters();

    static inline Mireo_ProjectEntityHooks s_xProjectHooks;

    // ---- Frame ----

    static void Update();                   // Process of all, then the deletions
    static void RunScheduler( bool bFull ); // full on the frame of the network's tick
    static void TellClientsAll();           // the whole state of each entity: a machine has come that knows nothing
    static void FlushDeletions();
    static void RenderAll();

    // ---- GUIDs ----

    static void AllocateGuid( Mireo_Entity& xEntity, bool bTools );

    // When their range is used up, these two go on with run-time GUIDs.
    static uint32_t NextToolsGuid();
    static uint32_t NextCutsceneGuid();

    // For the GUID of a loaded record, so that it is never handed out again. The first chooses between the others.
    static void RaiseGuidCounters( uint32_t uGuid );
    static void RaiseGameGuidCounter( uint32_t uGuid );
    static void RaiseToolsGuidCounters( uint32_t uGuid );

    // While one of these lives, the first client half that is made takes its GUID. They may nest.
    class PendingClientGuid
    {
    public:
        explicit PendingClientGuid( uint32_t uGuid );
        ~PendingClientGuid();
        PendingClientGuid( const PendingClientGuid& ) = delete;
        PendingClientGuid& operator=( const PendingClientGuid& ) = delete;

        static uint32_t Take();

    private:
        uint32_t m_uOuterGuid;
    };

    // ---- Lists ----

    // The bases keep their entities in these three.
    static inline Mireo_HashedList<Mireo_ServerEntity> s_xServerEntities;
    static inline Mireo_HashedList<Mireo_ClientEntity> s_xClientEntities;
    static inline Mireo_HashedList<Mireo_Entity_Renderable, 1> s_xRenderableEntities;

    // A class enters these in its constructor and leaves in its destructor.
    static inline Mireo_HashedList<Mireo_ClientEntity, 1> s_xClientProcessList;
    static inline Mireo_HashedList<Mireo_Entity, 1> s_xNetworkedObjects; // the players' objects; Reset leaves them

    template <class T, unsigned int uBUCKETS>
    static void AddEntity( Mireo_HashedList<T, uBUCKETS>& xList, std::type_identity_t<T>* pxEntity )
    {
        MIREO_ASSERT( !xList.FindObject( pxEntity->GetGuid() ), "entity already exists in entity list" );
        xList.AddUnchecked( pxEntity );
    }
    template <class T, unsigned int uBUCKETS>
    static void RemoveEntity( Mireo_HashedList<T, uBUCKETS>& xList, std::type_identity_t<T>* pxEntity )
    {
        xList.Remove( pxEntity );
    }

    // Null for one that is marked. To get at a derived class, ask the list of that class.
    static Mireo_ServerEntity* FindEntity( uint32_t uGuid ) { return s_xServerEntities.FindObject( uGuid ); }
    static Mireo_ClientEntity* FindClientEntity( uint32_t uGuid ) { return s_xClientEntities.FindObject( uGuid ); }

    // Walks the server entities.
    struct Iterator : Mireo_HashedList<Mireo_ServerEntity>::Iterator
    {
        Iterator() : Mireo_HashedList<Mireo_ServerEntity>::Iterator( s_xServerEntities ) {}
    };

    // Every entity but the ray's own may improve the answer.
    static void LineCheckAllEntities( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput );

    // ---- Delivery, for the router. False: nobody took the message. ----

    static bool DeliverToServerEntity( const Mireo_Message* pxMessage );    // the one that To names
    static bool DeliverToNetworkedObject( const Mireo_Message* pxMessage ); // the one that To names
    static bool DeliverToAllNetworkedObjects( const Mireo_Message* pxMessage, bool bExceptSender = false );
    static bool DeliverToClientEntity( const Mireo_Message* pxMessage ); // the one that From names, which is made if need be
    static bool CreateClientEntityFromMessage( const Mireo_Message* pxMessage );

    // In a network game, messages for this client half are dropped for the next 5 to 10 seconds.
    static void NoteDestroyedGuid( uint32_t uGuid );

    // ---- For the replication ----

    static bool RegisterUpdateMessage( uint16_t usMsgID, uint16_t usClassification ); // false: no such record is known
    static float GetHeartbeat( uint16_t usMsgID, uint16_t usClassification );         // the most seconds between two packages

private:
    friend class Mireo_Entity;
    friend class Mireo_ServerEntity;

    static void QueueDeletion( Mireo_Entity& xEntity );
    static void CancelDeletion( const Mireo_Entity& xEntity );
    static void DeleteAll();
    static void ResetGameGuidCounter();

    static inline Mireo_UpdateScheduler s_xScheduler;
    static inline Mireo_RecentGuids s_xDestroyedGuids; // of client halves, in network games
    static inline bool s_bDeletingAll = false;
};
