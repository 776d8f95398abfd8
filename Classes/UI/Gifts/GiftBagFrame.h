// Gift bags, on several pages: packs for money or sparks, and presents for what the player has reached.
#pragma once

#include "Classes/Logic/Gifts/GiftTasks.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/Widgets/PictureCache.h"

class D_ListBox;

class GiftBagFrame : public FormBase, public Refreshable {
public:
    static GiftBagFrame* Instance() { return single<GiftBagFrame>(); }

    void Show() override;
    void Refresh() override;
    void RefreshMark(uint8_t mark);  // called when the page with this mark has changed
    void Update();                   // called once a second: shows the time that is left

    // Returns a price in the format of its currency (`E_Currency`), without and with the currency's sign.
    static std::string MakePriceText(int currency, float price);
    static std::string fullPrice(int currency, float price);
    // Whether a gift that ends in `seconds` shows its clock: only in its last ten days.
    static bool showsClock(float seconds) {
        constexpr float day = 86'400;
        return seconds < 10 * day;
    }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    friend class BaseFrame;
    GiftBagFrame() : FormBase("GiftBag.xml") {}

    void choose(uint8_t mark);                   // shows the page with this mark
    void showPack(const GiftTasks::Page& page);  // shows a page with a single pack
    // Shows what a weekly pack gives later in the week. `task` is null until the progress has arrived.
    void showLater(D_Canvas* canvas, const GiftOffer* offer, const GiftTask* task);
    // Shows the button for the page's long text.
    void showDetails(D_Canvas* canvas, const GiftTasks::Page& page);
    void showDiscount(D_Canvas* canvas, const GiftTasks::Page& page);
    void showPicture(D_Canvas* canvas, const GiftTasks::Page& page, const GiftOffer* offer);
    void showOffers(const GiftTasks::Page& page);
    void showOffer(D_Canvas* row, const GiftOffer& offer);
    void buttonClick(const GiftOffer& offer);  // buys the offer, takes it, or leads to where it is earned

    PictureCache m_pictures{"GiftBag", [this](const std::string&) { RefreshMark(m_mark); }};
    D_ListBox *m_pages = nullptr, *m_offers = nullptr;
    uint8_t m_mark = 0;  // mark of the page that is shown; contains its `GiftKind`
};
