// The window of all soul arms: first those that the player can take now, then those that he has.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/Refreshable.h"

class D_ListBox;
struct SoulArmsBaseInfo;

class SoulArmsHallFrame : public FormBase, public Refreshable {
public:
    SoulArmsHallFrame() : FormBase("SoulArmsHall.xml") {}
    static SoulArmsHallFrame* Instance() { return single<SoulArmsHallFrame>(); }

    void Refresh() override;
    // Called when the server has answered the request for a soul arm, even if it refuses.
    void Answered() { m_lock.release(); }
    // Sets the soul arm to which the list scrolls when it is filled next; 0: to the first.
    void SetShowIndexFun(int id) { m_scrollTo = uint16_t(id); }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    void _InitListBox();                                          // fills the list
    void _AddItem(D_Canvas* cell, const SoulArmsBaseInfo& kind);  // shows a soul arm in a cell
    void btnGetSoulArmsClick(D_Canvas* cell, uint16_t id);        // requests the soul arm in this cell
    void explain(const SoulArmsBaseInfo& kind);                   // shows the story of a soul arm

    D_ListBox* m_list = nullptr;
    std::vector<const SoulArmsBaseInfo*> m_kinds;  // in the order of the list
    bool m_ownedOnly = false;  // whether the player has ticked that only his own are listed
    uint16_t m_scrollTo = 0;   // id of the soul arm to which the list scrolls
    InnerPop m_storyPop;
    PagedText m_story;
    // While a request is open, `Refresh` does nothing, so that no cell moves under the player's finger.
    RequestLock m_lock{[this] { Refresh(); }, RequestLock::Pays};
};
