/*
 * Reads the local clock into a Mireo_TimeAndDate and turns such records into text, by the time
 * format and date order that are set for the build. Records count months and days from 0, so the
 * clock's values lose one on the way in and the shown numbers gain one on the way out. The text
 * functions build on one another, and each keeps its result in a static buffer of its own, so that
 * a joined text can read the other two while it is written.
 */
#include "Core/Mireo_Time_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_String.h"

#include <chrono>

namespace
{
// Saturday, weekday 6, is text 678.
constexpr int TEXT_ID_SUNDAY = 672; // the other days follow
constexpr size_t TIME_STRING_SIZE = 16;
constexpr size_t DATE_STRING_SIZE = 64;

// An order outside the enum leaves the buffer unwritten and gives false.
bool FormatDateNumbers( std::span<Mireo_UnicodeChar> awcBuffer, const Mireo_TimeAndDate& xDate, Mireo_DateOrder eOrder )
{
    // 4 March 2007 is stored as day 3 and month 2; it gives 4, 3, 2007 and 7, and so "04/03/07"
    // with the day first and a short year.
    const int iDay = xDate.m_ucDay + 1, iMonth = xDate.m_ucMonth + 1, iYear = xDate.m_usYear, iShortYear = iYear % 100;
    switch ( eOrder )
    {
    case MIREO_DATE_ORDER_DD_MM_YY: return Mireo_String::Format( awcBuffer, u"%.2d/%.2d/%.2d", iDay, iMonth, iShortYear );
    case MIREO_DATE_ORDER_DD_MM_YYYY: return Mireo_String::Format( awcBuffer, u"%.2d/%.2d/%.4d", iDay, iMonth, iYear );
    case MIREO_DATE_ORDER_MM_DD_YY: return Mireo_String::Format( awcBuffer, u"%.2d/%.2d/%.2d", iMonth, iDay, iShortYear );
    case MIREO_DATE_ORDER_MM_DD_YYYY: return Mireo_String::Format( awcBuffer, u"%.2d/%.2d/%.4d", iMonth, iDay, iYear );
    case MIREO_DATE_ORDER_YY_MM_DD: return Mireo_String::Format( awcBuffer, u"%.2d/%.2d/%.2d", iShortYear, iMonth, iDay );
    case MIREO_DATE_ORDER_YYYY_MM_DD: return Mireo_String::Format( awcBuffer, u"%.4d/%.2d/%.2d", iYear, iMonth, iDay );
    }
    MIREO_FAIL( "Unrecognised date format" );
    return false;
}
}

void Mireo_TimeAndDate::Fields( Mireo_RecordCursor& xRecord )
{
    // The order of the fields is part of the stored format, so moving one changes how existing
    // records are read.
    xRecord.Field( m_usYear, m_ucMonth, m_ucDay, m_ucWeekday, m_ucHour, m_ucMinute, m_ucSecond );
}

const Mireo_TimeAndDate& Mireo_Time_System::GetCurrentTimeAndDate()
{
    // Callers get a reference to this one record, and have to copy it if they want to keep a
    // moment.
    static Mireo_TimeAndDate s_xNow;
    const Mireo_LocalTime xLocal = Mireo_Os::GetLocalTime();
    s_xNow = { .m_usYear = static_cast<uint16_t>( xLocal.m_iYear ),
               .m_ucMonth = static_cast<uint8_t>( xLocal.m_iMonth - 1 ),
               .m_ucDay = static_cast<uint8_t>( xLocal.m_iDay - 1 ),
               .m_ucWeekday = static_cast<uint8_t>( xLocal.m_iWeekday ),
               .m_ucHour = static_cast<uint8_t>( xLocal.m_iHour ),
               .m_ucMinute = static_cast<uint8_t>( xLocal.m_iMinute ),
               .m_ucSecond = static_cast<uint8_t>( xLocal.m_iSecond ) };
    return s_xNow;
}

int Mireo_Time_System::GetDayOfWeek( const Mireo_TimeAndDate& xDate )
{
    using namespace std::chrono;
    // Starting from the first of a month lets the day, counted from 0, be added as it is. In 2024,
    // month 1 and day 28 give 29 February, a Thursday, so 4. The stored weekday isn't consulted.
    const sys_days xFirstOfMonth = year( xDate.m_usYear ) / January / 1 + months( xDate.m_ucMonth );
    return static_cast<int>( weekday( xFirstOfMonth + days( xDate.m_ucDay ) ).c_encoding() );
}

const Mireo_UnicodeChar* Mireo_Time_System::GetTimeString( const Mireo_TimeAndDate& xTime )
{
    static Mireo_UnicodeChar s_wszTime[TIME_STRING_SIZE];
    const int iHour = xTime.m_ucHour;
    // The 12-hour clock has no hour 0: ( 0 + 11 ) % 12 + 1 is 12, and hour 13 gives 1. So 0:05 is
    // "12:05am" and 13:05 is "1:05pm".
    if ( s_eTimeFormat == MIREO_TIME_FORMAT_24_HOUR )
        Mireo_String::Format( s_wszTime, u"%.2d:%.2d", iHour, xTime.m_ucMinute );
    else if ( s_eTimeFormat == MIREO_TIME_FORMAT_12_HOUR )
        Mireo_String::Format( s_wszTime, u"%d:%.2d%s", ( iHour + 11 ) % 12 + 1, xTime.m_ucMinute, iHour < 12 ? u"am" : u"pm" );
    else
        MIREO_FAIL( "Unrecognised time format" );
    return s_wszTime;
}

const Mireo_UnicodeChar* Mireo_Time_System::GetDateString( const Mireo_TimeAndDate& xDate, Mireo_DateStyle eStyle )
{
    static Mireo_UnicodeChar s_wszDate[DATE_STRING_SIZE];
    // A buffer apart from s_wszDate, as the numbers are an argument when the day name is put
    // before them there.
    Mireo_UnicodeChar wszNumbers[DATE_STRING_SIZE];
    if ( !FormatDateNumbers( wszNumbers, xDate, s_eDateOrder ) )
        return s_wszDate;

    // The remainder by 7 keeps a weekday from a stored record within the seven names.
    if ( eStyle == MIREO_DATE_STYLE_NUMBERS )
        Mireo_String::Copy( s_wszDate, wszNumbers );
    else if ( eStyle == MIREO_DATE_STYLE_DAY_NAME )
        Mireo_String::Format( s_wszDate, u"%s %s", Mireo_LocalisedText::GetText( TEXT_ID_SUNDAY + xDate.m_ucWeekday % 7 ),
                              wszNumbers );
    else
        MIREO_FAIL( "Unrecognised date string format" );
    return s_wszDate;
}

const Mireo_UnicodeChar* Mireo_Time_System::GetTimeAndDateString( const Mireo_TimeAndDate& xTime, Mireo_DateStyle eStyle )
{
    static Mireo_UnicodeChar s_wszTimeAndDate[DATE_STRING_SIZE];
    Mireo_String::Format( s_wszTimeAndDate, u"%s %s", GetTimeString( xTime ), GetDateString( xTime, eStyle ) );
    return s_wszTimeAndDate;
}

const Mireo_UnicodeChar* Mireo_Time_System::GetCurrentTimeAndDateString( Mireo_DateStyle eStyle )
{
    return GetTimeAndDateString( GetCurrentTimeAndDate(), eStyle );
}
