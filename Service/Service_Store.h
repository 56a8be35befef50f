#pragma once

// The service's database, one file. Whoever needs a table creates it ("CREATE TABLE IF NOT EXISTS") when he starts. Values are
// always bound, never written into the command:
//
//     for ( const Service_Store::Row& xRow : m_xStore.Run( "SELECT id, nickname FROM profile WHERE account = ?", { lAccount } ) )
//         Use( xRow.GetNumber( 0 ), xRow.GetText( 1 ) );
//
// A command that fails throws std::runtime_error: the request that asked for it is answered by 500, and the service goes on.

#include <cstdint>
#include <filesystem>
#include <initializer_list>
#include <map>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

class Service_Store
{
public:
    struct Null
    {
    };
    using Value = std::variant<Null, int64_t, std::string>; // a text may hold any bytes

    struct Row
    {
        int64_t GetNumber( size_t uColumn ) const; // 0 and "" for what is null or of the other type
        std::string GetText( size_t uColumn ) const;
        std::vector<Value> m_axValues;
    };

    explicit Service_Store( const std::filesystem::path& xFile );
    ~Service_Store();
    Service_Store( const Service_Store& ) = delete;
    Service_Store& operator=( const Service_Store& ) = delete;

    std::vector<Row> Run( const char* szCommand, std::initializer_list<Value> axValues = {} ); // the command is a literal
    int64_t GetLastId() const; // of the row that the last INSERT made

private:
    sqlite3* m_pxDatabase = nullptr;
    std::map<const char*, sqlite3_stmt*> m_pxPrepared;
};
