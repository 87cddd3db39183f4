import { Controller } from './controller.ts'

export class ColorController extends Controller {}
