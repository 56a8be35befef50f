#pragma once

// How a game server is asked about itself, and how it answers. These datagrams share the game's socket, and so begin with a mark.
//
//     question    FE FD 'Q', u32 number, zeros up to 1350 bytes
//     answer      FE FD 'R', u32 number, u32 instance, key 0 value 0 ...
//
// An answer is never longer than its question, so a false sender address makes no weapon of a server. The instance is a random
// number of each server, which may be heard from several addresses.

#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class Mireo_NetQuery
{
public:
    using Bytes = std::span<const uint8_t>;
    using Keys = std::vector<std::pair<std::string, std::string>>;

    static constexpr size_t MAX_SIZE = 1350; // of either, so that it travels in one piece

    struct Answer
    {
        uint32_t m_uQuestion = 0;
        uint32_t m_uInstance = 0;
        std::map<std::string, std::string> m_xKeys;
    };

    static std::string EncodeText( std::u16string_view xText ); // all texts travel in UTF-8
    static std::vector<uint8_t> WriteQuestion( uint32_t uNumber );

    // Empty for what is no question. Keys that don't fit are left out, the last first.
    static std::vector<uint8_t> WriteAnswer( Bytes aucQuestion, uint32_t uInstance, const Keys& axKeys );

    static std::optional<Answer> ReadAnswer( Bytes aucDatagram ); // nothing for a damaged one

    // For other datagrams that end with such a list.
    static void AppendKeys( std::vector<uint8_t>& aucDatagram, size_t uMaxSize, const Keys& axKeys );
    static std::optional<Keys> ReadKeys( Bytes aucTexts );
};
