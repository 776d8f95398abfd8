// All screens of this folder, in one header.
#pragma once

#include "Classes/UI/Bag/AutoOpenGiftPopFrame.h"
#include "Classes/UI/Bag/BagFrame.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Bag/ItemBatchBuyPopFrame.h"
#include "Classes/UI/Bag/ItemInfoAlertFrame.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Bag/ItemUsePopFrame.h"
