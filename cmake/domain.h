#pragma once

#include "server/visit.h"
