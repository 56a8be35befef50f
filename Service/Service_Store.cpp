/*
 * Wraps one SQLite connection: Run prepares a command the first time, binds the values, steps
 * through it and returns all rows as copies. Prepared statements stay in m_pxPrepared for the next
 * call and are released by the destructor.
 */
#include "Service/Service_Store.h"

#include <sqlite3.h>

#include <stdexcept>

int64_t Service_Store::Row::GetNumber( size_t uColumn ) const
{
    // A column that the row doesn't have makes at() throw, unlike a null or a value of the other
    // type.
    const int64_t* const plValue = std::get_if<int64_t>( &m_axValues.at( uColumn ) );
    return plValue ? *plValue : 0;
}

std::string Service_Store::Row::GetText( size_t uColumn ) const
{
    const std::string* const pxValue = std::get_if<std::string>( &m_axValues.at( uColumn ) );
    return pxValue ? *pxValue : std::string();
}

Service_Store::Service_Store( const std::filesystem::path& xFile )
{
    if ( sqlite3_open( xFile.c_str(), &m_pxDatabase ) != SQLITE_OK )
    {
        // SQLite gives a handle even when opening fails; it holds the reason, and must be closed
        // after that is copied.
        const std::string xReason = sqlite3_errmsg( m_pxDatabase );
        sqlite3_close( m_pxDatabase );
        throw std::runtime_error( xFile.string() + ": " + xReason );
    }
    // The journal makes a crash leave the last whole state, without a wait for the disk at each command.
    Run( "PRAGMA journal_mode = WAL" );
    Run( "PRAGMA synchronous = NORMAL" );
}

Service_Store::~Service_Store()
{
    // Statements go first: sqlite3_close refuses while one is left.
    for ( const auto& [szCommand, pxStatement] : m_pxPrepared )
        sqlite3_finalize( pxStatement );
    sqlite3_close( m_pxDatabase );
}

namespace
{
void Bind( sqlite3_stmt* pxStatement, int iPlace, const Service_Store::Value& xValue )
{
    if ( const int64_t* const plNumber = std::get_if<int64_t>( &xValue ) )
        sqlite3_bind_int64( pxStatement, iPlace, *plNumber );
    else if ( const std::string* const pxText = std::get_if<std::string>( &xValue ) )
        sqlite3_bind_text( pxStatement, iPlace, pxText->data(), static_cast<int>( pxText->size() ), SQLITE_TRANSIENT );
    else
        sqlite3_bind_null( pxStatement, iPlace );
}

Service_Store::Value Read( sqlite3_stmt* pxStatement, int iColumn )
{
    switch ( sqlite3_column_type( pxStatement, iColumn ) )
    {
    case SQLITE_NULL: return Service_Store::Null{};
    case SQLITE_INTEGER: return int64_t{ sqlite3_column_int64( pxStatement, iColumn ) };
    default: break;
    }
    // Text, blobs and floating-point numbers all end up here as bytes. The pointer is null for an
    // empty blob, whose length is 0.
    const auto* const pcBytes = static_cast<const char*>( sqlite3_column_blob( pxStatement, iColumn ) );
    return std::string( pcBytes ? pcBytes : "", sqlite3_column_bytes( pxStatement, iColumn ) );
}
}

std::vector<Service_Store::Row> Service_Store::Run( const char* szCommand, std::initializer_list<Value> axValues )
{
    // The key is the pointer, not the text. A buffer refilled with another command would run the
    // old one. If preparing fails the entry stays null, and the next call tries again.
    sqlite3_stmt*& pxStatement = m_pxPrepared[szCommand];
    if ( !pxStatement && sqlite3_prepare_v2( m_pxDatabase, szCommand, -1, &pxStatement, nullptr ) != SQLITE_OK )
        throw std::runtime_error( std::string( "database: " ) + sqlite3_errmsg( m_pxDatabase ) );

    // Places count from 1. One that gets no value is null, since bindings are cleared after each
    // run.
    int iPlace = 0;
    for ( const Value& xValue : axValues )
        Bind( pxStatement, ++iPlace, xValue );

    std::vector<Row> axRows;
    int iResult = sqlite3_step( pxStatement );
    for ( ; iResult == SQLITE_ROW; iResult = sqlite3_step( pxStatement ) )
    {
        Row& xRow = axRows.emplace_back();
        for ( int iColumn = 0; iColumn < sqlite3_column_count( pxStatement ); ++iColumn )
            xRow.m_axValues.push_back( Read( pxStatement, iColumn ) );
    }
    // The message is copied before the reset, and the reset happens before the throw, so that a
    // failed command leaves its statement ready for the next call.
    const std::string xReason = iResult == SQLITE_DONE ? "" : sqlite3_errmsg( m_pxDatabase );
    sqlite3_reset( pxStatement );
    sqlite3_clear_bindings( pxStatement );
    if ( !xReason.empty() )
        throw std::runtime_error( "database: " + xReason );
    return axRows;
}

int64_t Service_Store::GetLastId() const
{
    // Stays the same after commands that insert nothing, so ask right after the INSERT.
    return sqlite3_last_insert_rowid( m_pxDatabase );
}
