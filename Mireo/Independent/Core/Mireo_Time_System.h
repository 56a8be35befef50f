#pragma once

// The local time and date, as saved games and profiles store them and as menus show them. Each function that gives a text or a
// record has one buffer, which its next call overwrites. Main thread only.

#include "Core/Mireo_Types.h"

#include <tuple>

class Mireo_RecordCursor;

// 8 bytes in a file.
struct Mireo_TimeAndDate
{
    uint16_t m_usYear;
    uint8_t m_ucMonth;   // 0 is January
    uint8_t m_ucDay;     // 0 is the first
    uint8_t m_ucWeekday; // 0 is Sunday
    uint8_t m_ucHour;
    uint8_t m_ucMinute;
    uint8_t m_ucSecond;

    void Fields( Mireo_RecordCursor& xRecord );
    bool operator==( const Mireo_TimeAndDate& ) const = default;

    // The later of two moments is the greater one; the weekday has no say.
    auto GetMoment() const { return std::tuple( m_usYear, m_ucMonth, m_ucDay, m_ucHour, m_ucMinute, m_ucSecond ); }
};

enum Mireo_TimeFormat : int
{
    MIREO_TIME_FORMAT_24_HOUR, // 13:05
    MIREO_TIME_FORMAT_12_HOUR  // 1:05pm
};

enum Mireo_DateOrder : int
{
    MIREO_DATE_ORDER_DD_MM_YY,
    MIREO_DATE_ORDER_DD_MM_YYYY,
    MIREO_DATE_ORDER_MM_DD_YY,
    MIREO_DATE_ORDER_MM_DD_YYYY,
    MIREO_DATE_ORDER_YY_MM_DD,
    MIREO_DATE_ORDER_YYYY_MM_DD
};

enum Mireo_DateStyle : int
{
    MIREO_DATE_STYLE_NUMBERS,
    MIREO_DATE_STYLE_DAY_NAME // before the numbers
};

class Mireo_Time_System
{
public:
    static const Mireo_TimeAndDate& GetCurrentTimeAndDate();
    static int GetDayOfWeek( const Mireo_TimeAndDate& xDate ); // from year, month and day

    static const Mireo_UnicodeChar* GetTimeString( const Mireo_TimeAndDate& xTime );
    static const Mireo_UnicodeChar* GetDateString( const Mireo_TimeAndDate& xDate, Mireo_DateStyle eStyle );
    static const Mireo_UnicodeChar* GetTimeAndDateString( const Mireo_TimeAndDate& xTime, Mireo_DateStyle eStyle );
    static const Mireo_UnicodeChar* GetCurrentTimeAndDateString( Mireo_DateStyle eStyle );

    // The customs of this build.
    static inline Mireo_TimeFormat s_eTimeFormat = MIREO_TIME_FORMAT_24_HOUR;
    static inline Mireo_DateOrder s_eDateOrder = MIREO_DATE_ORDER_MM_DD_YYYY;
};
