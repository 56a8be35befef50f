#pragma once

// The scene of the word `level`: a level as the engine loads, draws and moves it, without a game. Other words put things into it:
//
//     class Flag : public Driver_LevelItem { void Render() override { ... } };
//     DRIVER_WORD( "flag", "X Y Z", "plants a flag" ) { Driver_Level::Get().Add<Flag>( xArguments.Vector() ); }

#include "Driver/Driver.h"

#include <vector>

// Destroyed before the level is.
class Driver_LevelItem
{
public:
    virtual ~Driver_LevelItem() = default;
    virtual void Update() {} // before the dynamics
    virtual void Render() {} // after sky and modules, while the sorted queue collects
};

class Driver_Level : public Driver_Scene
{
public:
    explicit Driver_Level( const std::string& xName );
    ~Driver_Level() override;

    static Driver_Level& Get(); // a failure when no level is shown

    void Update() override;
    void Render() override;

    template <class Item, class... Arguments> Item& Add( Arguments&&... axArguments )
    {
        return static_cast<Item&>(
            *m_apxItems.emplace_back( std::make_unique<Item>( std::forward<Arguments>( axArguments )... ) ) );
    }

    // Those of one kind, in the order in which they came. Scripts name them by their place in it, from 0.
    template <class Item> std::vector<Item*> GetAll() const
    {
        std::vector<Item*> apxFound;
        for ( const auto& pxItem : m_apxItems )
            if ( auto* pxOfKind = dynamic_cast<Item*>( pxItem.get() ) )
                apxFound.push_back( pxOfKind );
        return apxFound;
    }

    template <class Item> Item& GetNumbered( int iNumber ) const
    {
        const std::vector<Item*> apxAll = GetAll<Item>();
        if ( iNumber < 0 || iNumber >= std::ssize( apxAll ) )
            throw Driver_Failure( "there is no number " + std::to_string( iNumber ) );
        return *apxAll[iNumber];
    }

private:
    std::vector<std::unique_ptr<Driver_LevelItem>> m_apxItems;
};
