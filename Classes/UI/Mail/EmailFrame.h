// The mail box: reports of battles against the player's town, with their replays and the way to pay a visit
// back, and the parcels that wait to be unpacked.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class D_Image;
class D_Label;
class D_ListBox;
struct MSG_RESP_EMAILINFO_TEMP;
struct MSG_RESP_GOODSEMAILINFO_TEMP;

class EmailFrame : public FormBase {
public:
    EmailFrame() : FormBase("email.xml") {}
    static EmailFrame* Instance() { return single<EmailFrame>(); }

    void AppendItem(const MSG_RESP_EMAILINFO_TEMP& mail);
    void ReflashGoodsItems();
    void RemoveGoodsItem(int32_t mail);
    void ReflashGoodsEmailCount();
    void ResetAll();  // for a new login
    // 0: the replay has ended, and its report opens again; 1: there was nothing to see.
    void ReplayBack(int result);
    void Update(float seconds);  // once a second

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    enum Tab { Battles, Social, Goods, TabCount };

    void _tabClick(D_Control* tab);
    void select(int tab);
    void showTab(int tab, bool selected);
    void prepareGoods();

    void _listClick(D_Control*);
    void _itemClick(D_Control* row);
    void _reportBtnClick(D_Control* button);
    void _replayBtnClick(D_Control* button);
    void _menuClick(D_Control* entry);
    void _attackRevive(bool revive);
    void hideMenu();

    void _appendGoodsItem(const MSG_RESP_GOODSEMAILINFO_TEMP& mail);
    void _goodsItemClick(D_Control* button);
    void _GetGoodsAllCanvsClick(D_Control*);

    static constexpr int64_t Nobody = -1;

    std::array<D_Canvas*, TabCount> m_tabs{}, m_pages{};
    D_ListBox *m_battles = nullptr, *m_goods = nullptr;
    D_Canvas* m_menu = nullptr;  // its tag is the letter that it belongs to
    int64_t m_user = Nobody;     // who wrote it
    int32_t m_replay = 0;        // the letter whose battle is played
    float m_daily = 0;           // seconds until the server's next day
    bool m_goodsLoaded = false;
};
