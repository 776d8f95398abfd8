// Small pop-ups that explain what the player tapped. A tap beside them closes them.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/PagedText.h"

class D_Image;
class D_Label;

// The base of the three pop-ups: a background that closes them by a tap, and the hint below.
class TipBase : public BaseFrame {
protected:
    explicit TipBase(std::string layoutFile);
    void _initUI() override;
    void _setText() override;
    void _closeClick(D_Control*) { Close(); }

    D_Image* m_ground = nullptr;
    D_Label* m_tipLabel = nullptr;  // the hint
};

enum TipInfoType { TipTitleAndText = 0, TipText = 1 };

// Shows a text in front of the screen `anchor`, and closes with it.
class TipInfoPopFrame : public TipBase {
public:
    TipInfoPopFrame() : TipBase("TipInfoPop.xml") {}
    static TipInfoPopFrame* Instance() { return single<TipInfoPopFrame>(); }

    // Does nothing if `anchor` is null. `TipText` ignores the title.
    void Show(TipInfoType type, const std::string& title, const std::string& text, BaseFrame* anchor);
    void ShowContent(const std::string& text, BaseFrame* anchor) { Show(TipText, {}, text, anchor); }

protected:
    void _initUI() override;

private:
    using BaseFrame::Show;

    D_Canvas* m_pages[TipText + 1] = {};  // the pages, by `TipInfoType`
};

enum E_TipPopFrame { TipInfo = 0, TipPet = 1, TipHeroChips = 2, TipHero = 3 };

// A text, or the card of a pet, of a hero's keepsakes or of a hero.
class TipPopFrame : public TipBase {
public:
    TipPopFrame() : TipBase("TipPop.xml") {}
    static TipPopFrame* Instance() { return single<TipPopFrame>(); }

    // Shows a card. `id`: kind of the hero or pet. `count`: how many of them the reward contains; 0 shows no
    // number.
    void Show(E_TipPopFrame kind, uint16_t id, uint16_t count);
    void Show(const std::string& title, const std::string& text);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    void fillPet();
    void fillHeroChips();
    void fillHero();

    D_Canvas *m_info = nullptr, *m_heroSoul = nullptr, *m_pet = nullptr, *m_hero = nullptr;
    D_Label* m_title = nullptr;
    PagedText m_skill;
    E_TipPopFrame m_kind = TipInfo;
    uint16_t m_id = 0, m_count = 0;
};

// Explains a row of ResTip.xml, such as a resource, or a spell.
class ResTipInfoPopFrame : public TipBase {
public:
    ResTipInfoPopFrame() : TipBase("ResTipInfoPop.xml") {}
    static ResTipInfoPopFrame* Instance() { return single<ResTipInfoPopFrame>(); }

    void Show(int resource);                            // `resource`: `Id` in ResTip.xml
    void ShowFor(const ScreenTarget& target) override;  // `target.id`: `Id` in ResTip.xml
    void ShowPveMagicInfo(int spell);                   // explains the spell at the level that the player has

protected:
    void _initUI() override;

private:
    using BaseFrame::Show;
    struct Explanation {
        std::string name, text;
        std::string icon;  // file name
        bool isFramed = false;
    };
    void fill(const Explanation& explanation);

    D_Image *m_icon = nullptr, *m_frame = nullptr;
    D_Label *m_name = nullptr, *m_content = nullptr;
};
