#pragma once

#include "app/ScreenLayer.h"
