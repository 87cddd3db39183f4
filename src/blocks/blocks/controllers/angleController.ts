import { Controller } from './controller.ts'

export class AngleController extends Controller {}
