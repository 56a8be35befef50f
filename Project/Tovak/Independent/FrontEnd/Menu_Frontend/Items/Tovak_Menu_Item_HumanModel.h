#pragma once

// A character, alive, in a rectangle of the page, with a caption at its foot. Its position is its top left corner. He appears as
// soon as the characters are loaded; without a model of his type there is nothing to see.

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Cell.h"
#include "Menus/Mireo_Menu_Item.h"

#include <memory>
#include <vector>

class Mireo_Animation;

class Tovak_Menu_Item_HumanModel : public Mireo_Menu_Item
{
public:
    explicit Tovak_Menu_Item_HumanModel( const Mireo_Vector_2& xPosition = {}, const Mireo_Vector_2& xSize = { 0.5f, 0.5f } );
    ~Tovak_Menu_Item_HumanModel() override;

    void SetCharacter( int iCharacterType ) { m_iCharacterType = iCharacterType; }
    void SetCaption( const Mireo_UnicodeChar* wszCaption ) { m_xCaption.Set( wszCaption ); }

    void Update() override;
    void Render() override {} // all of it lies over the other items
    void RenderOverlay() override;

    int GetCharacter() const { return m_iCharacterType; }
    const Mireo_Animation* GetModel() const { return m_pxModel.get(); }
    float GetWidth() const override { return m_xSize.x; }
    float GetHeight() const override { return m_xSize.y; }

    float m_fZoom = 1.0f;
    bool m_bTurning = false; // he shows himself from all sides; otherwise he stands still

private:
    void BuildModel();
    void AttachParts();
    void Turn();
    void DrawModel() const;
    void DrawCaption() const;

    Mireo_Vector_2 m_xSize;
    Tovak_Menu_Cell m_xCaption;

    int m_iCharacterType = 2;
    std::optional<int> m_iModelType; // the type that the model was built for, whether there is one or not
    std::unique_ptr<Mireo_Animation> m_pxModel;
    std::vector<std::unique_ptr<Mireo_Animation>> m_apxParts; // they hang on the model

    float m_fTurningTime = 0.0f; // seconds
    float m_fCameraAngle = 0.0f; // both about the vertical axis, in radians
    float m_fModelAngle = 0.0f;
};
