/*
 * Sends JSON questions to an online service one at a time and collects the JSON objects that come
 * back. The front of the question queue is the one in the transfer; Think polls it, moves its text
 * to the answer queue and only then starts the next. Receive takes answers from the front. A
 * failure empties the questions but keeps answers that have already arrived, while Close drops
 * both. Once a question has started, nothing moves on without Think or Wait.
 */
#include "Network/Mireo_NetLink.h"

#include "Core/Mireo_Os.h"
#include "Network/Mireo_NetTransfer.h"

#include <chrono>

bool Mireo_NetLink::IsServiceSet()
{
    return !Mireo_Os::GetSetting( "OnlineService" ).empty();
}

std::string Mireo_NetLink::GetServiceAddress()
{
    return "https://" + Mireo_Os::GetSetting( "OnlineService" );
}

bool Mireo_NetLink::IsServiceOnThisMachine()
{
    const std::string xService = Mireo_Os::GetSetting( "OnlineService" );
    // The colon in the second prefix keeps a name such as "localhost.lan:443" from counting as
    // this machine. A bare "localhost" without a port doesn't count either.
    return xService.starts_with( "127." ) || xService.starts_with( "localhost:" );
}

std::string Mireo_NetLink::AddGame( const char* szPath, const char* szGameName, int iVersion )
{
    return std::string( szPath ) + "?game=" + szGameName + "&version=" + std::to_string( iVersion );
}

// Both are defined here because the header only declares Mireo_NetTransfer, and the unique_ptr
// needs the whole type to delete it.
Mireo_NetLink::Mireo_NetLink() = default;
Mireo_NetLink::~Mireo_NetLink() = default;

// ---- Questions ----

void Mireo_NetLink::Ask( const std::string& xPath, const Json& xQuestion )
{
    Queue( { xPath, Service_Json::Write( xQuestion ) } );
}

void Mireo_NetLink::Get( const std::string& xPathAndQuestion )
{
    Queue( { xPathAndQuestion, {} } );
}

void Mireo_NetLink::Listen( const std::string& xPath, const Json& xQuestion )
{
    Queue( { xPath, Service_Json::Write( xQuestion ), true } );
}

void Mireo_NetLink::Queue( Question xQuestion )
{
    // Must come before SendNext, which can fail at once and set the flags again.
    m_bFailed = m_bPutOff = false;
    m_axQuestions.push_back( std::move( xQuestion ) );
    // With more than one, the front question is still in the transfer, and Think sends this one
    // when its turn comes. Calling SendNext here would start the front one a second time.
    if ( m_axQuestions.size() == 1 )
        SendNext();
}

void Mireo_NetLink::SendNext()
{
    if ( m_axQuestions.empty() )
        return;
    if ( !IsServiceSet() )
        return Fail();
    if ( !m_pxTransfer )
        m_pxTransfer = std::make_unique<Mireo_NetTransfer>();
    const Question& xNext = m_axQuestions.front();
    m_pxTransfer->Start( { GetServiceAddress() + xNext.m_xPath, xNext.m_xBody, xNext.m_bEvents } );
}

void Mireo_NetLink::Close()
{
    if ( m_pxTransfer )
        m_pxTransfer->Stop();
    m_axQuestions.clear();
    m_axAnswers.clear();
    m_bFailed = false;
}

// ---- Answers ----

void Mireo_NetLink::Think()
{
    if ( m_axQuestions.empty() )
        return;
    // The transfer exists here: SendNext either creates it or fails, and a failure empties the
    // queue.
    const Mireo_NetTransfer::State eState = m_pxTransfer->Think();
    // Copied before TakeLines, since a bad line there calls Fail, which destroys the front
    // question.
    const bool bEvents = m_axQuestions.front().m_bEvents;
    // Lines are taken before the state is judged, so events that came just before the connection
    // broke still reach Receive.
    if ( bEvents )
        TakeLines();
    if ( m_axQuestions.empty() || eState == Mireo_NetTransfer::STATE_BUSY )
        return;
    if ( eState != Mireo_NetTransfer::STATE_DONE || bEvents ) // events have no end but a broken line
        return Fail();

    Take( m_pxTransfer->GetBody() );
    // Take has failed on a text that is no JSON object and cleared the queue; pop_front on an
    // empty deque would be undefined.
    if ( m_axQuestions.empty() )
        return;
    m_axQuestions.pop_front();
    SendNext();
}

// An event is a line. An empty one only says that the service is still there.
void Mireo_NetLink::TakeLines()
{
    std::string& xBody = m_pxTransfer->GetBody();
    size_t uFrom = 0;
    for ( size_t uEnd = xBody.find( '\n' ); uEnd != std::string::npos; uEnd = xBody.find( '\n', uFrom ) )
    {
        if ( uEnd > uFrom )
            Take( xBody.substr( uFrom, uEnd - uFrom ) );
        uFrom = uEnd + 1;
    }
    // Keeps the unfinished rest for the next call. From "A\n\nB" the loop takes A, skips the empty
    // line and leaves B until its line end arrives.
    xBody.erase( 0, uFrom );
}

void Mireo_NetLink::Take( const std::string& xText )
{
    // With exceptions switched off, broken text gives a discarded value, which is no object and so
    // ends in Fail.
    Json xAnswer = Json::parse( xText, nullptr, false );
    if ( !xAnswer.is_object() )
        return Fail();
    m_axAnswers.push_back( std::move( xAnswer ) );
}

void Mireo_NetLink::Fail()
{
    // Without a transfer, as when no service is set at the first question, the failure doesn't
    // count as put off.
    m_bPutOff = m_pxTransfer && m_pxTransfer->IsPutOff();
    if ( m_pxTransfer )
        m_pxTransfer->Stop();
    m_axQuestions.clear();
    m_bFailed = true;
}

std::optional<Mireo_NetLink::Json> Mireo_NetLink::Receive()
{
    if ( m_axAnswers.empty() )
        return std::nullopt;
    Json xAnswer = std::move( m_axAnswers.front() );
    m_axAnswers.pop_front();
    return xAnswer;
}

void Mireo_NetLink::Wait( int iMilliseconds )
{
    // The end is fixed once, so several short waits in the loop don't add up to more than the
    // caller allowed.
    const auto xEnd = std::chrono::steady_clock::now() + std::chrono::milliseconds( iMilliseconds );
    // Think runs before the first test, so even a wait of 0 does one round of work.
    for ( Think(); IsBusy() && m_axAnswers.empty(); Think() )
    {
        const auto xLeft = std::chrono::duration_cast<std::chrono::milliseconds>( xEnd - std::chrono::steady_clock::now() );
        if ( xLeft.count() <= 0 )
            return;
        m_pxTransfer->Wait( static_cast<int>( xLeft.count() ) );
    }
}

bool Mireo_NetLink::IsBusy() const
{
    return !m_axQuestions.empty();
}

bool Mireo_NetLink::HasFailed() const
{
    return m_bFailed;
}

bool Mireo_NetLink::IsPutOff() const
{
    return m_bPutOff;
}
